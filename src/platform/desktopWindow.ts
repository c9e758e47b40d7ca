/** The window of the desktop host that the app runs in. */
import { errorText } from '@/utils/errorText';
import { asJsonObject, textOf } from '@/utils/json';
import { frontendLog } from '@/utils/tauri';
import { invokeDesktopHost } from './desktopHost';

/** The host's commands. Without the name of a window they apply to the calling one. */
const WINDOW_COMMANDS = {
  minimize: 'plugin:window|minimize',
  toggleMaximize: 'plugin:window|toggle_maximize',
  close: 'plugin:window|close',
  isMaximized: 'plugin:window|is_maximized',
} as const;

/** Resolves to the host's answer, or to undefined after a failure, which is logged. */
export async function windowOperation(operation: keyof typeof WINDOW_COMMANDS): Promise<unknown> {
  try {
    return await invokeDesktopHost(WINDOW_COMMANDS[operation]);
  } catch (error) {
    frontendLog(`[window-titlebar] window op failed: ${errorText(error)}`, 'warn');
  }
}

/**
 * Lets the user drag the window by a view and everything in it, where the window has no system title bar. "none"
 * excludes a part of such a view.
 */
export function dragRegionProps(region: 'deep' | 'none' = 'deep') {
  return { dataSet: { tauriDragRegion: region === 'deep' ? 'deep' : 'false' } };
}

/** The name of the web view that runs this window: the parts of the browser pane are web views of the host, too. */
export function webviewLabel(): string {
  const { metadata } = asJsonObject(Reflect.get(globalThis, '__TAURI_INTERNALS__'));
  const { label } = asJsonObject(asJsonObject(metadata).currentWebview);
  return textOf(label);
}
