/** Restricts which events of another machine's daemon are accepted from the server. */
import { isJsonObject } from '@/utils/json';

export const BROWSER_PANE_COMMAND_CHANNEL = 'browser-pane-command';

/** These channels concern only the daemon's own device: its sign-in must not be changed remotely. */
export function isMachineLocalRelayChannel(channel: string): boolean {
  return channel === 'auth-event';
}

/** The list of open tabs may be relayed. Only the machine that shows them opens and closes tabs. */
export function isRelayableBrowserPaneCommand(command: unknown): boolean {
  return command === 'tabs-sync';
}

export function relayedBrowserPaneTabsSync(channel: string, data: unknown): Record<string, unknown> | null {
  const isTabsSync =
    channel === BROWSER_PANE_COMMAND_CHANNEL &&
    isJsonObject(data) &&
    isRelayableBrowserPaneCommand(data.command);
  return isTabsSync ? data : null;
}
