/**
 * Shows the card of a tapped notification. Today a conversation has no details panel to land it in, and a request no
 * screen of its own to fall back to: the user stays at the end of the conversation, where the card waits.
 */
import type { PushOpenDecision } from '@/sync/personas/pushOpen';

export type TaskLandingRequest = { sessionIds: readonly string[]; machineId: string; cardId: string };

export function requestTaskLanding(
  _request: TaskLandingRequest,
  _fallback: () => void,
  _options: { targetHasDrawer: boolean },
): void {}

/** Whether the screen that a notification opens can show a details panel. */
export function landingTargetHasDrawer(decision: PushOpenDecision, workItemsSupported: boolean): boolean {
  if (decision.kind === 'wobba-home') return workItemsSupported;
  return decision.kind === 'session' || (decision.kind === 'wobba-thread' && !decision.inPlace);
}
