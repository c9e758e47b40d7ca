/** Whether a session's agent works, as many sources report it in any order: it only moves forward in time. */
import type { IncomingSession, Session } from '../store/types';

export type SessionActivity = Pick<Session, 'thinking' | 'thinkingAt' | 'thinkingStatus'>;

export type ActivityDelta =
  | { kind: 'turn-start' | 'compressing' | 'requires-action' | 'turn-end'; at: number }
  | { kind: 'heartbeat'; at: number; thinking: boolean; thinkingStatus?: string };

/** Returns the same state when the delta is outdated or changes nothing. */
export function reduceSessionActivity(state: SessionActivity, delta: ActivityDelta): SessionActivity {
  if (delta.at < state.thinkingAt) return state;
  const { thinking, thinkingStatus } = activityAfter(state, delta);
  const isSame = thinking === state.thinking && thinkingStatus === state.thinkingStatus;
  if (isSame && (delta.kind === 'heartbeat' || delta.at === state.thinkingAt)) return state;
  return { thinking, thinkingAt: delta.at, thinkingStatus };
}

function activityAfter(
  current: SessionActivity,
  delta: ActivityDelta,
): Pick<SessionActivity, 'thinking' | 'thinkingStatus'> {
  switch (delta.kind) {
    case 'turn-start':
      return { thinking: true };
    case 'compressing':
      return { thinking: true, thinkingStatus: 'compressing' };
    case 'requires-action':
      return { thinking: false, thinkingStatus: 'requires_action' };
    case 'turn-end':
      return { thinking: false };
    case 'heartbeat':
      // A heartbeat knows of no wait for the user: it neither begins one nor ends it while the agent idles.
      return delta.thinking
        ? {
            thinking: true,
            thinkingStatus: delta.thinkingStatus === 'compressing' ? 'compressing' : undefined,
          }
        : { thinking: false, thinkingStatus: keptWait(current) };
  }
}

function keptWait({ thinkingStatus }: SessionActivity): SessionActivity['thinkingStatus'] {
  return thinkingStatus === 'requires_action' ? thinkingStatus : undefined;
}

/** `sawActiveTransition`: a turn began, or a running one was confirmed. */
export function reduceSessionActivitySequence(
  state: SessionActivity,
  deltas: readonly ActivityDelta[],
): { state: SessionActivity; sawActiveTransition: boolean } {
  let reduced = state;
  let sawActiveTransition = false;
  for (const delta of deltas) {
    const next = reduceSessionActivity(reduced, delta);
    sawActiveTransition ||= next !== reduced && next.thinking;
    reduced = next;
  }
  return { state: reduced, sawActiveTransition };
}

/** The activity of a session whose row came with a list or a snapshot. */
export function reduceSnapshotBusy(
  current: SessionActivity | undefined,
  incoming: Pick<IncomingSession, 'thinking' | 'thinkingAt' | 'thinkingStatus'>,
): SessionActivity {
  const thinking = incoming.thinking === true;
  const thinkingStatus = incoming.thinkingStatus ?? undefined;
  const at = incoming.thinkingAt ?? 0;
  if (!current) return { thinking, thinkingAt: at, thinkingStatus };
  if (at <= 0) return current;
  return reduceSessionActivity(current, { kind: 'heartbeat', at, thinking, thinkingStatus });
}

/** What an event of the desktop host's local message channel says about the session's activity. */
export function localChannelActivityDelta(event: string, at: number): ActivityDelta | null {
  return event === 'finished' ? { kind: 'turn-end', at } : null;
}
