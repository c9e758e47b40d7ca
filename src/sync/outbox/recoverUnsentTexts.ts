import { sessionQueueList } from '../ops/messageQueue';
import { loadUnsentTexts } from '../settings/persistence';
import { storage } from '../store/storage';
import { dropUnsentTexts, textsLeftByEarlierRuns, type UnsentMessage } from '../submissions/unsentTexts';
import { sync } from '../sync';

type Composer = {
  take(messages: UnsentMessage[]): void;
  /** Hears of one that arrived only after it was taken. */
  giveBack(message: UnsentMessage): void;
};

/**
 * Hands the composer the messages that an earlier run of the app could not deliver, unless they have reached the machine
 * after all. Fails when that can't be asked; they wait for the next time then, as they do after an abort.
 */
export async function recoverUnsentTexts(
  sessionId: string,
  { take, giveBack }: Composer,
  signal: AbortSignal,
): Promise<void> {
  const ids = (await textsLeftByEarlierRuns(sessionId)).map(({ id }) => id);
  if (ids.length === 0) return;
  // The queue first: a message moves from there to the transcript, and could slip between the two the other way round.
  const queued = (await sessionQueueList(sessionId)).map(({ id }) => id);
  const arrived = [...queued, ...(await sync.findCanonicalUserMessageIds(sessionId, ids))];
  if (signal.aborted) return;

  // Another window may have taken some meanwhile. Nothing may be waited for between this look and the removal.
  const lost = loadUnsentTexts().filter(
    (unsent) => unsent.sessionId === sessionId && ids.includes(unsent.id) && !arrived.includes(unsent.id),
  );
  if (lost.length > 0) {
    take(lost);
    watchLateArrivals(sessionId, lost, giveBack, signal);
  }
  dropUnsentTexts(sessionId, ids);
}

/** A message may still be on its way from the run that sent it. Left in the composer as well, it would be sent twice. */
function watchLateArrivals(
  sessionId: string,
  taken: readonly UnsentMessage[],
  giveBack: Composer['giveBack'],
  signal: AbortSignal,
): void {
  const awaited = new Set(taken);
  const stop = storage.subscribe(({ sessionMessages, sessionSubmissions }) => {
    const inTranscript = sessionMessages.get(sessionId)?.reducerState.messageIds;
    const inQueue = sessionSubmissions.get(sessionId);
    for (const message of awaited) {
      const { id } = message;
      if (!inTranscript?.has(id) && !inQueue?.some((submission) => submission.id === id)) continue;
      awaited.delete(message);
      giveBack(message);
    }
    if (awaited.size === 0) stop();
  });
  signal.addEventListener('abort', stop);
}
