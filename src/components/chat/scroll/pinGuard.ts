/**
 * Keeps the code that follows a list's end from fighting the list. A pin is a write of the offset. When the same one is
 * repeated, or the list keeps undoing it, automatic pins pause for a short and growing time.
 */

export const PIN_REPEAT_LIMIT = 3;
export const PIN_HISTORY_SIZE = 6;
export const PIN_BACKOFF_MS = 400;
export const PIN_BACKOFF_ESCALATION = 2;
export const PIN_BACKOFF_MAX_MS = 1600;
/** The same trouble within this time after a pause belongs to the same episode. */
export const PIN_EPISODE_WINDOW_MS = 1000;
/** Later than this, an offset says nothing about the pin. */
export const PIN_REVERT_WINDOW_MS = 600;
export const PIN_REVERT_TOLERANCE_PX = 8;
export const PIN_REVERT_LIMIT = 2;

const REVERT_SIGNATURE = '__revert__';

type Pin = { from: number; target: number };

/** "explicit": the reader or the app requested it. */
export type PinReason = 'auto' | 'explicit';

export type PinGuardState = {
  /** Signatures of the latest automatic pins, the newest last. */
  history: readonly string[];
  /** 0 while pins are not paused. */
  backoffUntil: number;
  lastBackoffSignature: string | null;
  lastBackoffExpiry: number;
  lastBackoffMs: number;
  /** The latest automatic pin, until it has been judged. */
  lastPin: (Pin & { at: number }) | null;
  revertStreak: number;
};

export function emptyPinGuardState(): PinGuardState {
  return {
    history: [],
    backoffUntil: 0,
    lastBackoffSignature: null,
    lastBackoffExpiry: 0,
    lastBackoffMs: 0,
    lastPin: null,
    revertStreak: 0,
  };
}

export function pinSignature({ from, target }: Pin): string {
  return `${Math.round(from)}->${Math.round(target)}`;
}

export function canPin(guard: PinGuardState, now: number, reason: PinReason = 'auto'): boolean {
  return reason === 'explicit' || now >= guard.backoffUntil;
}

export function releaseExpiredBackoff(guard: PinGuardState, now: number): PinGuardState {
  return guard.backoffUntil > 0 && now >= guard.backoffUntil ? { ...guard, backoffUntil: 0 } : guard;
}

export function recordPin(
  guard: PinGuardState,
  pin: Pin,
  at: number,
  reason: PinReason = 'auto',
): PinGuardState {
  if (reason === 'explicit') return emptyPinGuardState();
  const signature = pinSignature(pin);
  const history = [...guard.history, signature].slice(-PIN_HISTORY_SIZE);
  const repeats = history.filter((earlier) => earlier === signature).length;
  if (repeats >= PIN_REPEAT_LIMIT) return engageBackoff(guard, signature, at);
  return { ...guard, history, lastPin: { from: pin.from, target: pin.target, at } };
}

/** Judges by the current offset whether the list has undone the latest automatic pin. */
export function observePostPin(guard: PinGuardState, offsetY: number, now: number): PinGuardState {
  const pin = guard.lastPin;
  if (!pin) return guard;
  const judged = { ...guard, lastPin: null };
  if (now - pin.at > PIN_REVERT_WINDOW_MS) return judged;
  if (isNear(pin.from, pin.target) || isNear(offsetY, pin.target)) return { ...judged, revertStreak: 0 };
  if (!isNear(offsetY, pin.from)) return judged;

  const limit = continuesEpisode(guard, REVERT_SIGNATURE, now) ? 1 : PIN_REVERT_LIMIT;
  const revertStreak = guard.revertStreak + 1;
  return revertStreak < limit ? { ...judged, revertStreak } : engageBackoff(guard, REVERT_SIGNATURE, now);
}

function engageBackoff(guard: PinGuardState, signature: string, now: number): PinGuardState {
  const lengthMs = continuesEpisode(guard, signature, now)
    ? Math.min(PIN_BACKOFF_MAX_MS, guard.lastBackoffMs * PIN_BACKOFF_ESCALATION)
    : PIN_BACKOFF_MS;
  return {
    ...emptyPinGuardState(),
    backoffUntil: now + lengthMs,
    lastBackoffSignature: signature,
    lastBackoffExpiry: now + lengthMs,
    lastBackoffMs: lengthMs,
  };
}

function continuesEpisode(guard: PinGuardState, signature: string, now: number): boolean {
  return guard.lastBackoffSignature === signature && now - guard.lastBackoffExpiry <= PIN_EPISODE_WINDOW_MS;
}

function isNear(one: number, other: number): boolean {
  return Math.abs(one - other) <= PIN_REVERT_TOLERANCE_PX;
}
