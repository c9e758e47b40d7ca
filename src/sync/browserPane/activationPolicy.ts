/** When the browser pane is offered, and when it is told that an agent works in it. */
import { confirmedTabs, type PaneTabRow } from './paneStore';

export function paneHasAgentDrivenTab(tabs: readonly PaneTabRow[]): boolean {
  return confirmedTabs(tabs).some(
    ({ driver, kind, state }) =>
      driver === 'agent' && (!kind || kind.type === 'web') && (!state || state.type === 'live'),
  );
}

export function isAgentDrivingPane({
  thinking,
  tabs,
}: {
  thinking: boolean;
  tabs: readonly PaneTabRow[];
}): boolean {
  return thinking && paneHasAgentDrivenTab(tabs);
}

export function shouldShowDrivingHint(pane: { local: boolean; driving: boolean; open: boolean }): boolean {
  return pane.local && pane.driving && !pane.open;
}

export function shouldShowWobbaPaneToggle({ local }: { local: boolean }): boolean {
  return local;
}
