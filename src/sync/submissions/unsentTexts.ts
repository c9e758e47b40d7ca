/**
 * The words of messages that no machine is known to have. Submissions live in memory, so these are kept on the device
 * until the message has arrived. All tabs of a browser share them.
 */
import { openWindows, THIS_WINDOW } from '@/platform/openWindows';
import { withoutHiddenValues } from '@/utils/hiddenValues';
import { deleteUnsentText, loadUnsentTexts, saveUnsentText, type UnsentText } from '../settings/persistence';
import { buildOutboxSendPayload } from './sendPayload';
import type { Submission } from './submissions';

export type UnsentMessage = Pick<UnsentText, 'id' | 'text' | 'displayText' | 'answers' | 'isInComposer'>;

/** Without ids, all texts of the session are dropped. */
export function dropUnsentTexts(
  sessionId: string,
  ids = loadUnsentTexts().flatMap((unsent) => (unsent.sessionId === sessionId ? unsent.id : [])),
): void {
  for (const id of ids) deleteUnsentText({ sessionId, id });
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

/** An open window shows its messages itself, as bubbles, as queued or in the composer. */
export async function textsLeftByEarlierRuns(sessionId: string): Promise<UnsentText[]> {
  const open = await openWindows();
  return loadUnsentTexts().filter(
    (unsent) =>
      unsent.sessionId === sessionId && (isInComposerHere(unsent) || !open.has(unsent.windowId ?? '')),
  );
}

export function followSubmissions(
  sessionId: string,
  submissions: readonly Submission[],
  before: readonly Submission[] = [],
): void {
  const unsent = submissions.filter(isOnlyHere);
  const unsentBefore = before.filter(isOnlyHere);
  for (const { id, payload } of unsent) {
    const isKept = unsentBefore.some((submission) => submission.payload === payload);
    if (isKept) continue;
    const { skills, attachments, answers } = payload;
    const kept = withoutHiddenValues(payload.text);
    const { text, displayText } = buildOutboxSendPayload(kept, skills, false, null, attachments);
    if (!text.trim()) continue;
    saveUnsentText({ sessionId, id, text, displayText, answers, keptAt: Date.now(), windowId: THIS_WINDOW });
  }
  const done = unsentBefore.flatMap(({ id }) =>
    unsent.some((submission) => submission.id === id) ? [] : id,
  );
  dropUnsentTexts(sessionId, done);
}

/** Words that are being withdrawn stay until the composer has them: the machine may have dropped them already. */
export function isOnlyHere({ state, inHostQueue }: Submission): boolean {
  return state !== 'forgotten' && (!inHostQueue || inHostQueue === 'unsure');
}
