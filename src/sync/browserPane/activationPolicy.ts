/** When the browser pane is offered, when it comes back with its conversation, and when an agent works in it. */
import type { WobbaHomeMode } from '../personas/homeMode';
import { confirmedTabs, type PaneTabRow } from './paneTabs';

/** With "driving-only", a pane comes back only if the user had opened it or an agent works in it. */
export type PaneActivationPolicy = 'restore-intent' | 'driving-only';

export function paneActivationPolicyFor(homeMode: WobbaHomeMode): PaneActivationPolicy {
  return homeMode === 'wobba' ? 'driving-only' : 'restore-intent';
}

export function decidePaneActivation({
  policy,
  intentOpen,
  userOpened,
  driving,
}: {
  policy: PaneActivationPolicy;
  /** The pane was open when its conversation was left. */
  intentOpen: boolean;
  userOpened: boolean;
  driving: boolean;
}): 'keep-closed' | 'restore' | 'collapse' {
  if (!intentOpen) return 'keep-closed';
  return policy === 'restore-intent' || userOpened || driving ? 'restore' : 'collapse';
}

export function paneHasAgentDrivenTab(tabs: readonly PaneTabRow[]): boolean {
  return confirmedTabs(tabs).some(
    ({ driver, kind, state }) => driver === 'agent' && kind.type === 'web' && state.type === 'live',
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
