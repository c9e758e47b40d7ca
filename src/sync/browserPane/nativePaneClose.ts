/** Hides the native pane. It is parked where the host can do that, so that its browser shows again at once. */
import { errorText } from '@/utils/errorText';
import { isTauri } from '@/utils/tauri';
import { logPane, paneHost } from './paneHost';
import { expectNativeClose, forgetNativePane, nativePane } from './paneLifecycle';
import { getCefBrowserPaneState } from './paneStore';

/** The pane's column has slid out after this time. */
const CLOSE_DELAY_MS = 260;

export function parkNativeCefBrowserPane(): Promise<void> {
  return withdraw('park');
}

export function closeNativeCefBrowserPane(): Promise<void> {
  return withdraw('close');
}

/** Closes the native pane after a delay, unless something opens it before. */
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
  // While the pane is being opened, the host would create it again.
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
