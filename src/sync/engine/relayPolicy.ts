/** What daemons may tell other machines' clients by way of the server, where that is not everything. */
import { isJsonObject } from '@/utils/json';

export const BROWSER_PANE_COMMAND_CHANNEL = 'browser-pane-command';

/** These concern only the device beside the daemon: its sign-in must not change from afar. */
export function isMachineLocalRelayChannel(channel: string): boolean {
  return channel === 'auth-event';
}

/** Which tabs are open may be told; opening and closing them is the business of the machine that shows them. */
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
