/** The commands and events of the desktop host that the shell and the conversation use, with their types. */
import { invokeDesktopHost, subscribeDesktopHost } from './desktopHost';

/** An answer of type `unknown` is checked by whoever reads it: older hosts send less of it. */
export type DesktopHostCommands = {
  sync_main_window_appearance(args: { dark: boolean }): null;
  update_attention_state(args: { activeSessionId: string | null; appActive: boolean }): null;
  /** The link or the links that launched the app. */
  'plugin:deep-link|get_current'(): string | readonly string[] | null;

  /** Null while the daemon that serves this window is the app's own. */
  norvo_foreign_daemon(): unknown;
  /** Resolves once the app's own daemon has replaced the other one. */
  norvo_restart_foreign_daemon(): null;

  velopack_check(): unknown;
  velopack_download(): null;
  velopack_apply_and_restart(): null;
  restart_app(): null;

  /** Resolves to the key of the chosen entry. */
  show_context_menu(args: { x: number; y: number; entries: readonly unknown[] }): string | null;
  list_open_with_applications(args: { path: string }): readonly { path: string; name: string }[];
  /** Resolves to the icons, by the paths of the applications. */
  get_open_with_application_icons(args: { appPaths: readonly string[] }): Readonly<Record<string, string>>;
  open_file_with_application(args: { path: string; appPath: string }): null;
  reveal_in_folder(args: { path: string }): null;
  /** What the browser pane shows at the address of the plugin's page. */
  register_plugin_page_content(args: { pluginId: string; page: string; html: string }): null;
  /** Serves a file to the app's own window. */
  local_file_url_open(args: { path: string }): unknown;
};

export type DesktopHostEvents = {
  'notification-clicked': { sessionId?: string; wobbaId?: string; threadId?: string };
  'deep-link://new-url': string | readonly string[];
  /** The progress in per cent. */
  'velopack://download-progress': unknown;
};

/** Fails outside the desktop host. */
export function hostCommand<Name extends keyof DesktopHostCommands>(
  name: Name,
  ...[args]: Parameters<DesktopHostCommands[Name]>
): Promise<ReturnType<DesktopHostCommands[Name]>> {
  return invokeDesktopHost(name, args);
}

/**
 * Resolves, once the host has confirmed the listener, to the function that removes it. Rejects outside the desktop
 * host.
 */
export function subscribeHostEvent<Name extends keyof DesktopHostEvents>(
  name: Name,
  handler: (payload: DesktopHostEvents[Name]) => void,
): Promise<() => void> {
  return subscribeDesktopHost(name, handler);
}
