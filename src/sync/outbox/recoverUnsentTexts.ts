import { THIS_WINDOW } from '@/platform/openWindows';
import { type Clock, systemClock } from '@/utils/clock';
import { sessionQueueList } from '../ops/messageQueue';
import { loadUnsentTexts } from '../settings/persistence';
import { storage } from '../store/storage';
import { readSentText } from '../submissions/sendPayload';
import {
  dropUnsentTexts,
  isInComposerHere,
  noteInComposer,
  textsLeftByEarlierRuns,
  type UnsentMessage,
} from '../submissions/unsentTexts';
import { sync } from '../sync';

type Composer = {
  take(messages: UnsentMessage[]): void;
  /** Called for a message that arrived only after the composer got it. */
  giveBack(message: UnsentMessage): void;
};

/** Users who miss what they wrote won't wait longer than this. */
const ANSWER_WITHIN_MS = 1_500;

/**
 * Hands the composer the messages that an earlier run of the app could not deliver, unless they have reached the
 * machine after all. When the machine can't be reached, the composer has them meanwhile, and this rejects: call it
 * again when the machine is back, and those that had arrived leave the composer.
 */
export async function recoverUnsentTexts(
  sessionId: string,
  { take, giveBack }: Composer,
  signal: AbortSignal,
  clock: Clock = systemClock,
): Promise<void> {
  const ids = (await textsLeftByEarlierRuns(sessionId)).map(({ id }) => id);
  if (ids.length === 0) return;

  // Another window may have taken some meanwhile, and what was sent again from here shows as a message. Nothing may be
  // waited for between this look and the change of the list.
  const left = () =>
    loadUnsentTexts().filter(
      (unsent) =>
        unsent.sessionId === sessionId &&
        ids.includes(unsent.id) &&
        (isInComposerHere(unsent) || unsent.windowId !== THIS_WINDOW),
    );
  const takeMissing = (arrived: readonly string[]) => {
    const missing = left().filter((unsent) => !isInComposerHere(unsent) && !arrived.includes(unsent.id));
    if (signal.aborted || missing.length === 0) return;
    take(missing);
    noteInComposer(missing);
  };

  const cancelTaking = clock.after(ANSWER_WITHIN_MS, () => takeMissing([]));
  const arrived = await findArrived(sessionId, ids)
    .catch((error: unknown) => {
      takeMissing([]);
      throw error;
    })
    .finally(cancelTaking);
  if (signal.aborted) return;

  takeMissing(arrived);
  const settled = left();
  for (const unsent of settled) if (unsent.isInComposer && arrived.includes(unsent.id)) giveBack(unsent);
  const lost = settled.filter(({ id }) => !arrived.includes(id));
  if (lost.length > 0) watchLateArrivals(sessionId, lost, giveBack, signal);
  // The others end with their words in the composer. Another window may still overwrite these, or the draft with them may
  // not have fitted into the store. Without words there is nothing that could end them.
  dropUnsentTexts(
    sessionId,
    settled.flatMap((unsent) => (lost.includes(unsent) && readSentText(unsent).text.trim() ? [] : unsent.id)),
  );
}

/** Resolves with the ids of the messages that the session's machine has. */
export async function findArrived(sessionId: string, ids: readonly string[]): Promise<string[]> {
  // The queue first: a message moves from there to the transcript, and could slip between the two the other way round.
  const queued = (await sessionQueueList(sessionId)).map(({ id }) => id);
  return [...queued, ...(await sync.findCanonicalUserMessageIds(sessionId, ids))];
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
      dropUnsentTexts(sessionId, [id]);
    }
    if (awaited.size === 0) stop();
  });
  signal.addEventListener('abort', stop);
}
