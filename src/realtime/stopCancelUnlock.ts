import { FINISHING_CANCEL_UNLOCK_MS, getStoppingStartedAt } from './RealtimeSession';

/** A cancelled stop leaves words untranscribed, so a stray press cancels it only once it has taken long. */
export function stopCancelUnlocksInMs(now = Date.now()): number {
  const startedAt = getStoppingStartedAt();
  const runFor = startedAt > 0 ? now - startedAt : 0;
  return Math.max(0, FINISHING_CANCEL_UNLOCK_MS - runFor);
}
