/**
 * The messages that no machine is known to have. Submissions live in memory, so these are kept on the device until they have
 * arrived: what is still to be sent as a whole, and the words of what has failed. All tabs of a browser share them.
 */
import { openWindows, THIS_WINDOW } from '@/platform/openWindows';
import { withoutHiddenValues } from '@/utils/hiddenValues';
import { keepUnsentImages } from '../cache/keptComposers';
import { deleteUnsentText, loadUnsentTexts, saveUnsentText, type UnsentText } from '../settings/persistence';
import { keptPart } from './outboxMessage';
import { buildOutboxSendPayload } from './sendPayload';
import { isOnItsWay, type Submission } from './submissions';

export type UnsentMessage = Pick<UnsentText, 'id' | 'text' | 'displayText' | 'answers' | 'isInComposer'>;

/** Without ids, all texts of the session are dropped. */
export function dropUnsentTexts(
  sessionId: string,
  ids = loadUnsentTexts().flatMap((unsent) => (unsent.sessionId === sessionId ? unsent.id : [])),
): void {
  for (const id of ids) {
    deleteUnsentText({ sessionId, id });
    keepUnsentImages(sessionId, id, null).catch(() => {});
  }
}

/** Messages whose words are in the composer are kept for as long as the words stand there unchanged. */
export function noteInComposer(messages: readonly UnsentText[]): void {
  for (const unsent of messages) saveUnsentText({ ...unsent, isInComposer: true, windowId: THIS_WINDOW });
}

/** Those of all windows. */
export function textsInComposer(sessionId: string): UnsentText[] {
  return loadUnsentTexts().filter((unsent) => unsent.sessionId === sessionId && unsent.isInComposer);
}

export function isInComposerHere({ isInComposer, windowId }: UnsentText): boolean {
  return !!isInComposer && windowId === THIS_WINDOW;
}

/**
 * Those that are not sent by themselves. An open window shows its messages itself, as bubbles, as queued or in the composer.
 */
export async function textsLeftByEarlierRuns(sessionId: string): Promise<UnsentText[]> {
  const open = await openWindows();
  return loadUnsentTexts().filter(
    (unsent) =>
      unsent.sessionId === sessionId &&
      !unsent.message &&
      (isInComposerHere(unsent) || !open.has(unsent.windowId ?? '')),
  );
}

export function followSubmissions(
  { id: sessionId, machineId }: { id: string; machineId?: string },
  submissions: readonly Submission[],
  before: readonly Submission[] = [],
): void {
  const unsent = submissions.filter(isOnlyHere);
  const unsentBefore = before.filter(isOnlyHere);
  for (const submission of unsent) {
    const isKept = unsentBefore.some(
      (other) => other.payload === submission.payload && isOnItsWay(other) === isOnItsWay(submission),
    );
    if (!isKept) keep(sessionId, submission, machineId);
  }
  const done = unsentBefore.flatMap(({ id }) =>
    unsent.some((submission) => submission.id === id) ? [] : id,
  );
  dropUnsentTexts(sessionId, done);
}

function keep(sessionId: string, submission: Submission, machineId?: string): void {
  const { id, payload } = submission;
  const { skills, attachments, answers, images, createdAt } = payload;
  const kept = loadUnsentTexts().filter((unsent) => unsent.sessionId === sessionId);
  const place = kept.find((unsent) => unsent.id === id && unsent.message)?.keptAt;
  // The clock may have been set back since the last one.
  const keptAt = place ?? Math.max(createdAt, (kept.at(-1)?.keptAt ?? 0) + 1);
  const unsent = { sessionId, id, keptAt, windowId: THIS_WINDOW };
  const words = withoutHiddenValues(payload.text);
  // Only its card can take an answer, and a message without its hidden values would be another one.
  if (isOnItsWay(submission) && !answers && words === payload.text) {
    const hasImages = images.length > 0;
    saveUnsentText({ ...unsent, text: '', message: keptPart(payload), hasImages, machineId });
    if (hasImages) keepUnsentImages(sessionId, id, JSON.stringify(images)).catch(() => {});
    return;
  }
  dropUnsentTexts(sessionId, [id]);
  const { text, displayText } = buildOutboxSendPayload(words, skills, false, null, attachments);
  if (text.trim()) saveUnsentText({ ...unsent, text, displayText, answers });
}

/** Words that are being withdrawn stay until the composer has them: the machine may have dropped them already. */
export function isOnlyHere({ state, inHostQueue }: Submission): boolean {
  return state !== 'forgotten' && (!inHostQueue || inHostQueue === 'unsure');
}
