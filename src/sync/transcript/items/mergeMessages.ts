/** Merges new and changed display messages into a transcript, and keeps the objects of those that stayed as they were. */
import { plainDataEqual } from '@/utils/plainDataEqual';
import type { DisplayMessage } from '../reducer/reducerTypes';

/**
 * A message that is there already is replaced in its place; the others go where their time puts them, and so does a message
 * of the user's that has got the time of its record in the transcript.
 * @param existing oldest first
 */
export function mergeDisplayMessages(
  existing: readonly DisplayMessage[],
  incoming: readonly DisplayMessage[],
): readonly DisplayMessage[] {
  if (incoming.length === 0) return existing;
  const additions = new Map(incoming.map((message) => [message.id, message]));
  let replaced = false;
  const kept = existing.flatMap((message) => {
    const newer = additions.get(message.id);
    if (!newer) return message;
    replaced ||= newer !== message;
    if (newer.kind === 'user-text' && newer.createdAt !== message.createdAt) return [];
    additions.delete(message.id);
    return newer;
  });
  return insertByTime(replaced ? kept : existing, [...additions.values()].sort(byTime));
}

function insertByTime(
  messages: readonly DisplayMessage[],
  additions: readonly DisplayMessage[],
): readonly DisplayMessage[] {
  const [oldest, newest] = [additions[0], additions.at(-1)];
  const [first, last] = [messages[0], messages.at(-1)];
  if (!oldest || !newest) return messages;
  if (!first || !last) return additions;
  if (newest.createdAt <= first.createdAt) return [...additions, ...messages];
  const joined = [...messages, ...additions];
  return oldest.createdAt >= last.createdAt ? joined : joined.sort(byTime);
}

function byTime(a: DisplayMessage, b: DisplayMessage): number {
  return a.createdAt - b.createdAt;
}

/** The merged rows, each as its previous object when it says the same; when all do, the previous list itself. */
export function reconcileRowIdentity(
  previousRows: readonly DisplayMessage[],
  mergedRows: readonly DisplayMessage[],
): readonly DisplayMessage[] {
  let previousById: Map<string, DisplayMessage> | null = null;
  let moved = previousRows.length !== mergedRows.length;
  let reused = false;
  const rows = mergedRows.map((row, index) => {
    if (row === previousRows[index]) return row;
    previousById ??= new Map(previousRows.map((previous) => [previous.id, previous]));
    const previous = previousById.get(row.id);
    const kept = previous && plainDataEqual(previous, row) ? previous : row;
    reused ||= kept !== row;
    moved ||= kept !== previousRows[index];
    return kept;
  });
  if (!moved) return previousRows;
  return reused ? rows : mergedRows;
}
