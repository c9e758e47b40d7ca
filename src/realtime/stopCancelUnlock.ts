import { elapsedSince } from '@/utils/clock';
import { FINISHING_CANCEL_UNLOCK_MS, getStoppingStartedAt } from './RealtimeSession';

/**
 * How long until a press may cancel the stop. A cancelled stop leaves words untranscribed, so a stray press must not
 * cause it.
 */
export function stopCancelUnlocksInMs(now = Date.now()): number {
  const startedAt = getStoppingStartedAt();
  const runFor = startedAt > 0 ? elapsedSince(startedAt, now) : 0;
  return Math.max(0, FINISHING_CANCEL_UNLOCK_MS - runFor);
}
