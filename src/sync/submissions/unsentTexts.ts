/**
 * The words of messages that no machine is known to have. Submissions live in memory, so these are kept on the device
 * until the message has arrived. All tabs of a browser share the list: every change reads it anew.
 */
import { loadUnsentTexts, saveUnsentTexts, type UnsentText } from '../settings/persistence';
import type { Submission } from './submissions';

/** Those that this run of the app shows itself, as bubbles or as queued. */
const keptInThisRun = new Set<string>();

export function keepUnsentText(unsent: UnsentText): void {
  keptInThisRun.add(unsent.id);
  const others = loadUnsentTexts().filter(
    ({ id, sessionId }) => id !== unsent.id || sessionId !== unsent.sessionId,
  );
  if (unsent.text.trim()) saveUnsentTexts([...others, unsent]);
}

/** Without ids, all of the session's. */
export function dropUnsentTexts(sessionId: string, ids?: readonly string[]): void {
  const held = loadUnsentTexts();
  const rest = held.filter((unsent) => unsent.sessionId !== sessionId || (ids && !ids.includes(unsent.id)));
  if (rest.length < held.length) saveUnsentTexts(rest);
}

export function textsLeftByEarlierRuns(sessionId: string): UnsentText[] {
  return loadUnsentTexts().filter(
    (unsent) => unsent.sessionId === sessionId && !keptInThisRun.has(unsent.id),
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
