/** Takes the native pane away: parked, its browser is shown again at once. */
import { errorText } from '@/utils/errorText';
import { isTauri } from '@/utils/tauri';
import { logPane, paneHost } from './paneHost';
import { expectNativeClose, forgetNativePane, nativePane } from './paneLifecycle';
import { getCefBrowserPaneState } from './paneStore';

/** The pane's column has slid out by then. */
const CLOSE_DELAY_MS = 260;

export function parkNativeCefBrowserPane(): Promise<void> {
  return withdraw('park');
}

export function closeNativeCefBrowserPane(): Promise<void> {
  return withdraw('close');
}

/** Unless something opens the pane before. */
export function scheduleNativeCefBrowserPaneClose(): void {
  const generation = ++nativePane.closeGeneration;
  setTimeout(() => {
    const isWanted = getCefBrowserPaneState().open;
    if (generation === nativePane.closeGeneration && !isWanted) void closeNativeCefBrowserPane();
  }, CLOSE_DELAY_MS);
}

/** Never fails. */
async function withdraw(mode: 'park' | 'close'): Promise<void> {
  nativePane.closeGeneration += 1;
  // In the middle of an opening the host would make the pane again.
  await nativePane.opening?.catch(() => {});
  if (!isTauri()) return;
  const owner = nativePane.owner ?? getCefBrowserPaneState().activeSessionId;
  if (owner) expectNativeClose(owner, { withdrawn: true });
  if (mode === 'close' || !(await park())) await paneHost.close().catch(() => {});
  forgetNativePane();
}

async function park(): Promise<boolean> {
  try {
    await paneHost.park();
    return true;
  } catch (error) {
    logPane(`park unavailable, falling back to close: ${errorText(error)}`, 'warn');
    return false;
  }
}
