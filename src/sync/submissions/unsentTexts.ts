/**
 * The words of messages that no machine is known to have. Submissions live in memory, so these are kept on the device
 * until the message has arrived. All tabs of a browser share the list: every change reads it anew.
 */
import { openWindows, THIS_WINDOW } from '@/platform/openWindows';
import { loadUnsentTexts, saveUnsentTexts, type UnsentText } from '../settings/persistence';
import type { Submission } from './submissions';

export type UnsentMessage = Pick<UnsentText, 'id' | 'text'>;

export function keepUnsentText(unsent: Omit<UnsentText, 'windowId'>): void {
  const others = loadUnsentTexts().filter(
    ({ id, sessionId }) => id !== unsent.id || sessionId !== unsent.sessionId,
  );
  if (unsent.text.trim()) saveUnsentTexts([...others, { ...unsent, windowId: THIS_WINDOW }]);
}

/** Without ids, all of the session's. */
export function dropUnsentTexts(sessionId: string, ids?: readonly string[]): void {
  const held = loadUnsentTexts();
  const rest = held.filter((unsent) => unsent.sessionId !== sessionId || (ids && !ids.includes(unsent.id)));
  if (rest.length < held.length) saveUnsentTexts(rest);
}

/** They stay in the list until their machine has told whether it has them after all. */
export function noteInComposer(messages: readonly UnsentText[]): void {
  const ids = messages.map(({ id }) => id);
  const note = (unsent: UnsentText) => (ids.includes(unsent.id) ? { ...unsent, isInComposer: true } : unsent);
  if (ids.length > 0) saveUnsentTexts(loadUnsentTexts().map(note));
}

/** An open window shows its messages itself, as bubbles or as queued. */
export async function textsLeftByEarlierRuns(sessionId: string): Promise<UnsentText[]> {
  const open = await openWindows();
  return loadUnsentTexts().filter(
    (unsent) => unsent.sessionId === sessionId && !open.has(unsent.windowId ?? ''),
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
    if (!unsentBefore.some((held) => held.payload === payload))
      keepUnsentText({ sessionId, id, text: payload.text });
  }
  const done = unsentBefore.flatMap(({ id }) => (unsent.some((held) => held.id === id) ? [] : id));
  if (done.length > 0) dropUnsentTexts(sessionId, done);
}

/** Words that are being withdrawn stay until the composer has them: the machine may have let go of them already. */
function isOnlyHere({ state, inHostQueue }: Submission): boolean {
  return state !== 'forgotten' && (!inHostQueue || inHostQueue === 'unsure');
}
