/** What only this device has, and a sign-out or another account's sign-in would delete. */
import { withDeadline } from '@/net/abort';
import { sessionsWithKeptFiles } from '@/sync/cache/keptComposers';
import { sessionQueueList } from '@/sync/ops/messageQueue';
import { loadSessionDrafts, loadUnsentTexts } from '@/sync/settings/persistence';
import { storage } from '@/sync/store/storage';
import { isOnItsWay } from '@/sync/submissions/submissions';
import { isOnlyHere } from '@/sync/submissions/unsentTexts';
import { sync } from '@/sync/sync';
import { allKeptEdits } from '@/sync/todos/keptEdits';
import { unwrittenEdits } from '@/sync/todos/todoList';
import { sendTodoEdits } from '@/sync/todos/todoOps';

export type UnsentWork = { messages: number; todos: number };

/** Without a network, or while a computer is off, the user won't wait longer than this to sign out. */
const SEND_WITHIN_MS = 3_000;

/** Sends what can be sent, and counts the rest. A message that has failed is left to the user, who may not want it any more. */
export async function settleUnsentWork(): Promise<UnsentWork> {
  const arrived = new Set<string>();
  // A store that can't be read must not keep the user signed in.
  const withFiles = await withDeadline(sessionsWithKeptFiles, SEND_WITHIN_MS).catch(() => []);
  const count = () => {
    const unsent = unsentMessages().filter(({ id }) => !arrived.has(id));
    const edits = [...unwrittenEdits(), ...allKeptEdits().map(({ edit }) => edit)];
    const begun = new Set([...conversationsWithDraft(), ...withFiles]);
    for (const { sessionId } of unsent) begun.delete(sessionId);
    return {
      messages: unsent.length + begun.size,
      todos: new Set(edits.map(({ todo }) => todo.id)).size,
    };
  };
  const { messages, todos } = count();
  if (messages + todos === 0) return { messages, todos };

  const left = new AbortController();
  const sessionIds = new Set(unsentMessages().map(({ sessionId }) => sessionId));
  const checks = [...sessionIds].map(async (sessionId) => {
    await untilHandedOver(sessionId, left.signal);
    const ids = unsentMessages().flatMap((unsent) => (unsent.sessionId === sessionId ? unsent.id : []));
    // The answer to a message may have been lost.
    for (const id of await findArrived(sessionId, ids)) arrived.add(id);
  });
  await withDeadline(Promise.allSettled([sendTodoEdits(), ...checks]), SEND_WITHIN_MS).catch(() => {});
  left.abort();
  return count();
}

/** Those of all windows, and those of this one for which the device had no room. */
function unsentMessages(): { sessionId: string; id: string }[] {
  const kept = loadUnsentTexts();
  const keptIds = new Set(kept.map(({ id }) => id));
  const inMemory = [...storage.getState().sessionSubmissions].flatMap(([sessionId, submissions]) =>
    submissions.filter(isOnlyHere).map(({ id }) => ({ sessionId, id })),
  );
  return [...kept, ...inMemory.filter(({ id }) => !keptIds.has(id))];
}

function conversationsWithDraft(): string[] {
  return Object.entries(loadSessionDrafts()).flatMap(([sessionId, text]) => (text.trim() ? sessionId : []));
}

/** Never settles after the signal's abort. */
function untilHandedOver(sessionId: string, signal: AbortSignal): Promise<void> {
  const isDone = () => !storage.getState().sessionSubmissions.get(sessionId)?.some(isOnItsWay);
  if (isDone()) return Promise.resolve();
  return new Promise((resolve) => {
    const stop = storage.subscribe(() => {
      if (!isDone()) return;
      stop();
      resolve();
    });
    signal.addEventListener('abort', stop);
  });
}

/** Resolves with the ids of the messages that the session's machine has. */
async function findArrived(sessionId: string, ids: readonly string[]): Promise<string[]> {
  // The queue first: a message moves from there to the transcript, and could slip between the two the other way round.
  const queued = (await sessionQueueList(sessionId)).map(({ id }) => id);
  return [...queued, ...(await sync.findCanonicalUserMessageIds(sessionId, ids))];
}
