/**
 * Keeps the order in which the messages of a conversation leave this device. Each waits for those before it, and all of them
 * for the connection and for their machine, which first wakes the agent. What didn't get there, or got no answer, goes out
 * again before any later message: a machine accepts each message only once.
 */
import { type Clock, systemClock } from '@/utils/clock';
import { createKeyQueue } from '@/utils/keyQueue';
import {
  isMachineNotConnectedError,
  isMachineOfflineError,
  isTransientSocketFailure,
  isUndelivered,
} from '@/utils/rpcError';
import { frontendLog } from '@/utils/tauri';
import { machineReconnectSession, type ReconnectAnswer } from '../ops/sessionLifecycle';
import { captureAccount } from '../server/captureAccount';
import { storedSessionMachineId } from '../socket/sessionMachine';
import { storage } from '../store/storage';
import { isOutOfReach } from './machineReach';

/** A shorter interruption is not worth showing the message elsewhere. */
const BRIEF_MS = 2_000;
/** How long an agent may take to start. Then the message shows as waiting. */
const WAKING_MS = 10_000;

const PAUSE_STEP_MS = 500;
const PAUSE_MAX_MS = 5_000;
/**
 * The relay answers "not available" for an agent that is only starting, and for one that can't be started, which would never
 * end. Unless the machine has just started it, this many such answers are enough.
 */
const UNAVAILABLE_MAX = 2;

/**
 * What is known of a message that was called back. "unsent": the machine never receives it. "failed": it may or may not have
 * it.
 */
export type CallOutcome = 'unsent' | 'failed' | 'answered';

export type SendingTurn = {
  /** Call it right before the request. Throws once the message was called back. */
  begin(): void;
  /** Lets the next message go, although the attempt goes on. */
  release(): void;
  /** Whether the message has been shown as waiting. */
  hasWaited(): boolean;
};

type Entry = {
  id: string;
  hasWaited: boolean;
  isCalling: boolean;
  outcome: CallOutcome;
  /** Aborted when the message is called back. */
  recall: AbortController;
  isWanted: () => boolean;
  ended: Promise<unknown>;
};

export type SendingOrder = ReturnType<typeof createSendingOrder>;

/** Resolves with null if the machine isn't known. Never rejects: the message may arrive all the same. */
export type WakeAgent = (sessionId: string) => Promise<ReconnectAnswer['status'] | null>;

/** @param showWaiting called for a message that has to wait */
export function createSendingOrder(
  showWaiting: (sessionId: string, id: string) => void,
  clock: Clock = systemClock,
  wake: WakeAgent = wakeAgent,
) {
  const turns = createKeyQueue();
  /** The messages that have not left yet, in their order. */
  const entries = new Map<string, readonly Entry[]>();
  const entriesOf = (sessionId: string) => entries.get(sessionId) ?? [];

  const showAllWaiting = (sessionId: string) => {
    for (const entry of entriesOf(sessionId)) {
      if (entry.hasWaited || entry.recall.signal.aborted) continue;
      entry.hasWaited = true;
      showWaiting(sessionId, entry.id);
    }
  };

  async function attemptUntilTaken<Answer>(
    sessionId: string,
    entry: Entry,
    attempt: () => Promise<Answer>,
    mayBeStarting: boolean,
  ): Promise<Answer | null> {
    const { isWanted, recall } = entry;
    const { signal } = recall;
    const mustWait = () => isWanted() && isAway(sessionId);
    let startedAt = mayBeStarting ? clock.now() : null;
    for (let failures = 0; ; ) {
      if (mustWait()) {
        const cancelShowing = clock.after(BRIEF_MS, () => showAllWaiting(sessionId));
        await waitFor(signal, (end) => storage.subscribe(() => !mustWait() && end()));
        cancelShowing();
        failures = 0;
        startedAt = null;
      }
      if (signal.aborted || !isWanted()) return null;
      if ((await wake(sessionId)) === 'reconnected') startedAt ??= clock.now();
      if (signal.aborted || !isWanted()) return null;
      try {
        const answer = await attempt();
        entry.outcome = 'answered';
        return signal.aborted ? null : answer;
      } catch (error) {
        if (entry.isCalling && !isUndelivered(error)) entry.outcome = 'failed';
        if (signal.aborted) return null;
        failures += 1;
        const isStarting = startedAt !== null && clock.now() - startedAt < WAKING_MS;
        if (!goesOutAgain(error, isStarting || failures < UNAVAILABLE_MAX)) throw error;
      } finally {
        entry.isCalling = false;
      }
      const pauseMs = Math.min(PAUSE_STEP_MS * failures, PAUSE_MAX_MS);
      await waitFor(signal, (end) => clock.after(pauseMs, end));
    }
  }

  return {
    /**
     * Runs the attempt when it is the message's turn, and again until the machine has taken or refused the message. Resolves
     * with null once that is no longer wanted: the message was called back or has arrived, or its conversation is gone.
     * @param mayBeStarting an earlier run of the app may have just woken the agent
     */
    send<Answer>(
      sessionId: string,
      id: string,
      attempt: (turn: SendingTurn) => Promise<Answer>,
      mayBeStarting = false,
    ): Promise<Answer | null> {
      const recall = new AbortController();
      const entry: Entry = {
        id,
        hasWaited: false,
        isCalling: false,
        outcome: 'unsent',
        recall,
        isWanted: whileWanted(sessionId, id),
        ended: Promise.resolve(),
      };
      const isHeldUp = isAway(sessionId) || entriesOf(sessionId).some(({ hasWaited }) => hasWaited);
      entries.set(sessionId, [...entriesOf(sessionId), entry]);
      if (isHeldUp) showAllWaiting(sessionId);
      const cancelShowing = clock.after(WAKING_MS, () => showAllWaiting(sessionId));

      const sent = new Promise<Answer | null>((resolve, reject) => {
        const takeTurn = (endTurn: () => void) => {
          const release = () => {
            cancelShowing();
            const left = entriesOf(sessionId).filter((other) => other !== entry);
            if (left.length > 0) entries.set(sessionId, left);
            else entries.delete(sessionId);
            endTurn();
          };
          const begin = () => {
            if (recall.signal.aborted) throw new Error('The message was called back');
            entry.isCalling = true;
          };
          const turn = { begin, release, hasWaited: () => entry.hasWaited };
          attemptUntilTaken(sessionId, entry, () => attempt(turn), mayBeStarting)
            .finally(release)
            .then(resolve, reject);
        };
        void turns.run(sessionId, () => new Promise<void>(takeTurn));
      });
      entry.ended = sent.catch(() => {});
      return sent;
    },

    /** Prevents a request that has not begun, and waits for one that has. */
    async callBack(sessionId: string, id: string): Promise<CallOutcome> {
      // One that was called back before may have been sent anew.
      const entry = entriesOf(sessionId).find((other) => other.id === id && !other.recall.signal.aborted);
      if (!entry) return 'answered';
      entry.recall.abort();
      if (entry.isCalling) await entry.ended;
      return entry.outcome;
    },
  };
}

function isAway(sessionId: string): boolean {
  return isOutOfReach(storedSessionMachineId(sessionId));
}

/** Resolves when `begin` calls back, which returns the function that ends it, or as soon as the signal is aborted. */
function waitFor(signal: AbortSignal, begin: (end: () => void) => () => void): Promise<void> {
  return new Promise((resolve) => {
    if (signal.aborted) return resolve();
    const end = () => {
      stop();
      signal.removeEventListener('abort', end);
      resolve();
    };
    const stop = begin(end);
    signal.addEventListener('abort', end);
  });
}

/** The returned function tells whether the message must still be sent, for the same account. */
function whileWanted(sessionId: string, id: string): () => boolean {
  const isSameAccount = captureAccount();
  const wasListed = storage.getState().sessions.has(sessionId);
  return () => {
    const { sessions, sessionSubmissions } = storage.getState();
    const submission = sessionSubmissions.get(sessionId)?.find((other) => other.id === id);
    const isGone = wasListed && !sessions.has(sessionId);
    // Only the answer to its sending got lost.
    const hasArrived = submission?.state === 'forgotten' || submission?.inHostQueue === 'listed';
    return isSameAccount() && !isGone && !hasArrived;
  };
}

async function wakeAgent(sessionId: string): ReturnType<WakeAgent> {
  const machineId = storedSessionMachineId(sessionId);
  if (!machineId) return null;
  const { status } = await machineReconnectSession(machineId, sessionId);
  if (status === 'error') frontendLog(`reconnect-session failed for ${sessionId}`, 'warn');
  return status;
}

function goesOutAgain(error: unknown, mayBecomeAvailable: boolean): boolean {
  if (isMachineNotConnectedError(error)) return mayBecomeAvailable;
  return isTransientSocketFailure(error) || isMachineOfflineError(error);
}
