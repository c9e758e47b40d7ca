/**
 * The messages that no machine is known to have. Submissions live in memory, so these are kept on the device until they have
 * arrived. All tabs of a browser share them.
 */
import { THIS_WINDOW } from '@/platform/openWindows';
import { keepUnsentImages } from '../cache/keptComposers';
import { deleteUnsentText, loadUnsentTexts, saveUnsentText } from '../settings/persistence';
import { keptPart } from './outboxMessage';
import { isOnItsWay, type Submission } from './submissions';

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
  const { images, createdAt } = payload;
  const kept = loadUnsentTexts().filter((unsent) => unsent.sessionId === sessionId);
  const place = kept.find((unsent) => unsent.id === id && unsent.message)?.keptAt;
  // The clock may have been set back since the last one.
  const keptAt = place ?? Math.max(createdAt, (kept.at(-1)?.keptAt ?? 0) + 1);
  const message = keptPart(payload);
  // Without its hidden values it would be another message, which must not go out by itself.
  const hasFailed = !isOnItsWay(submission) || message.text !== payload.text;
  const hasImages = images.length > 0;
  const windowId = THIS_WINDOW;
  saveUnsentText({ sessionId, id, keptAt, windowId, message, hasFailed, hasImages, machineId });
  if (hasImages) keepUnsentImages(sessionId, id, JSON.stringify(images)).catch(() => {});
}

/** Words that are being withdrawn stay until the composer has them: the machine may have dropped them already. */
export function isOnlyHere({ state, inHostQueue }: Submission): boolean {
  return state !== 'forgotten' && (!inHostQueue || inHostQueue === 'unsure');
}
