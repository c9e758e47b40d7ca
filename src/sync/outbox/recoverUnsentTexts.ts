import { sessionQueueList } from '../ops/messageQueue';
import { loadUnsentTexts } from '../settings/persistence';
import { dropUnsentTexts, textsLeftByEarlierRuns } from '../submissions/unsentTexts';
import { sync } from '../sync';

/**
 * Hands `take` the words that an earlier run of the app could not deliver, unless they have reached the machine after
 * all. Fails when that can't be asked; they wait for the next time then, as they do after an abort.
 */
export async function recoverUnsentTexts(
  sessionId: string,
  take: (texts: string[]) => void,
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
  if (lost.length > 0) take(lost.map(({ text }) => text));
  dropUnsentTexts(sessionId, ids);
}
