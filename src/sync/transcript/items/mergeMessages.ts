/** Merges new and changed display messages into a transcript, and keeps the objects of those that stayed as they were. */
import { inLedgerOrder } from '@/utils/ledgerOrder';
import { plainDataEqual } from '@/utils/plainDataEqual';
import type { DisplayMessage } from '../reducer/reducerTypes';

/**
 * A message that exists already is replaced in its place. New ones are inserted where they belong, and so is a message
 * of the user that has meanwhile got its own place and time in the transcript.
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
    const isMoved = newer.createdAt !== message.createdAt || newer.seq !== message.seq;
    if (newer.kind === 'user-text' && isMoved) return [];
    additions.delete(message.id);
    return newer;
  });
  const added = [...additions.values()];
  const stored = added.filter(({ seq }) => seq !== undefined).sort(inLedgerOrder);
  const others = added.filter(({ seq }) => seq === undefined).sort(inLedgerOrder);
  return insertByTime(insertByPlace(replaced ? kept : existing, stored), others);
}

/**
 * Inserts messages by their place in the machine's ledger, since its clock may have been set back. Time decides only in
 * comparison with messages without a place, such as those on their way.
 */
function insertByPlace(
  messages: readonly DisplayMessage[],
  additions: readonly DisplayMessage[],
): readonly DisplayMessage[] {
  const firstPlace = messages.find(({ seq }) => seq !== undefined)?.seq;
  let above = messages.length;
  /**
   * The place of the nearest message that has one, from this index upwards. Each search continues where the last one
   * ended.
   */
  const placeAbove = (index: number) => {
    above = Math.min(above, index);
    while (above > 0 && messages[above]?.seq === undefined) above -= 1;
    return messages[above]?.seq ?? Number.NEGATIVE_INFINITY;
  };
  return insertFromEnd(messages, additions, (addition, message, index) => {
    const place = addition.seq ?? 0;
    const nextPlace = placeAbove(index);
    // If some messages of the window's first record were cut off, they are its earlier ones.
    if (place < nextPlace || (place === nextPlace && place === firstPlace)) return true;
    return message.seq === undefined && addition.createdAt < message.createdAt;
  });
}

function insertByTime(
  messages: readonly DisplayMessage[],
  additions: readonly DisplayMessage[],
): readonly DisplayMessage[] {
  const [first] = messages;
  const newest = additions.at(-1);
  // An older page may end within the rows of one record, which all have its time.
  if (first && newest && first.seq === undefined && newest.createdAt <= first.createdAt) {
    return [...additions, ...messages];
  }
  return insertFromEnd(messages, additions, (addition, { createdAt }) => addition.createdAt < createdAt);
}

/** Inserts each addition after the last message that it does not go before. Both lists begin with the oldest. */
function insertFromEnd(
  messages: readonly DisplayMessage[],
  additions: readonly DisplayMessage[],
  goesBefore: (addition: DisplayMessage, message: DisplayMessage, index: number) => boolean,
): readonly DisplayMessage[] {
  if (additions.length === 0) return messages;
  const end: DisplayMessage[] = [];
  let index = messages.length - 1;
  for (const addition of [...additions].reverse()) {
    let message = messages[index];
    while (message && goesBefore(addition, message, index)) {
      end.push(message);
      index -= 1;
      message = messages[index];
    }
    end.push(addition);
  }
  return [...messages.slice(0, index + 1), ...end.reverse()];
}

/**
 * Returns the merged rows, with the previous object in place of each equal one. If all are equal, returns the previous
 * list itself.
 */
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
