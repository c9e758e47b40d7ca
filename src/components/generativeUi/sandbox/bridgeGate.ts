/** Decides whether a page's message may be shown to the user as an answer to the agent. */
import { elapsedSince } from '@/utils/clock';
import { readPageMessage } from './frameMessages';
import { type BridgeRequest, parseBridgeRequest } from './submitEnvelope';

/** How long after a touch a page may send a message. */
export const GESTURE_WINDOW_MS = 1500;
/** A touch may be reported a little later than the message that it caused. */
export const LATE_GESTURE_GRACE_MS = 300;
export const MIN_INTERVAL_MS = 1000;
export const MAX_SUBMISSIONS = 20;

const NONCE_MIN_CHARS = 16;

export type GateRefusal =
  | 'foreign-source'
  | 'bad-envelope'
  | 'bad-nonce'
  | 'not-a-submission'
  | 'no-gesture'
  | 'budget-exhausted'
  | 'rate-limited'
  | 'invalid-payload';

export type GateVerdict = { ok: true; request: BridgeRequest } | { ok: false; reason: GateRefusal };

export type BridgeGate = {
  noteGesture(time: number): void;
  judge(message: unknown, fromFrame: boolean, now: number): GateVerdict;
  /** For messages from another source. Returns false within a second after the previous message. */
  takeTurn(now: number): boolean;
  /** Counts an answer that the user has sent or copied. */
  commit(): void;
  readonly sent: number;
};

export function isFreshGesture(gestureAt: number, now: number): boolean {
  return elapsedSince(gestureAt, now) <= GESTURE_WINDOW_MS;
}

/** A short nonce could be guessed, so it never counts. */
export function isMarked(message: Record<string, unknown>, nonce: string): boolean {
  return nonce.length >= NONCE_MIN_CHARS && message.__norvoWidget === nonce;
}

export function createBridgeGate(nonce: string): BridgeGate {
  let gestureAt = Number.NEGATIVE_INFINITY;
  let acceptedAt = Number.NEGATIVE_INFINITY;
  let sent = 0;
  const isTooSoon = (now: number) => elapsedSince(acceptedAt, now) < MIN_INTERVAL_MS;

  const refusal = (message: unknown, fromFrame: boolean, now: number): GateRefusal | BridgeRequest => {
    if (!fromFrame) return 'foreign-source';
    const read = readPageMessage(message);
    if (!read) return 'bad-envelope';
    if (!isMarked(read, nonce)) return 'bad-nonce';
    if (read.type !== 'send' && read.type !== 'submit') return 'not-a-submission';
    if (!isFreshGesture(gestureAt, now)) return 'no-gesture';
    if (sent >= MAX_SUBMISSIONS) return 'budget-exhausted';
    if (isTooSoon(now)) return 'rate-limited';
    return parseBridgeRequest(read) ?? 'invalid-payload';
  };

  return {
    noteGesture: (time) => {
      gestureAt = time;
    },
    judge: (message, fromFrame, now) => {
      const result = refusal(message, fromFrame, now);
      if (typeof result === 'string') return { ok: false, reason: result };
      acceptedAt = now;
      return { ok: true, request: result };
    },
    takeTurn: (now) => {
      if (isTooSoon(now)) return false;
      acceptedAt = now;
      return true;
    },
    commit: () => {
      sent += 1;
    },
    get sent() {
      return sent;
    },
  };
}

/** Judges a message, and once more a little later when only the touch is missing. */
export function judgeWithLateGesture(
  gate: BridgeGate,
  message: unknown,
  fromFrame: boolean,
  clock: () => number,
  schedule: (action: () => void, delayMs: number) => void,
  apply: (verdict: GateVerdict) => void,
): void {
  const verdict = gate.judge(message, fromFrame, clock());
  if (verdict.ok || verdict.reason !== 'no-gesture') apply(verdict);
  else schedule(() => apply(gate.judge(message, fromFrame, clock())), LATE_GESTURE_GRACE_MS);
}
