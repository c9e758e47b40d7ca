/*
 * Checks the single step from a conversation to its parent, then the walk along such steps that
 * looks for a persona. The sessions come from a real store, filled with rows that sessionRow
 * completes.
 */
import { expect, test } from 'vitest';
import { createStorage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import type { IncomingSession } from '../store/types';
import { belongsToWobbaHierarchy, directParentIdOf, LINEAGE_HOP_LIMIT } from './conversationLineage';

function sessionsById(...rows: Partial<IncomingSession>[]) {
  const store = createStorage();
  store.getState().applySessions(rows.map(sessionRow));
  return store.getState().sessions;
}

const place = { path: '/', host: 'h' };

// The first row names "a", the session's own id, as its parent, so the search goes on to the owner
// and trims it.
test.each<[string, Partial<IncomingSession>, string | null]>([
  [
    'the first that is not itself',
    { projection: { lineage: { parentThreadId: 'a' } }, ownerSessionId: ' b ' },
    'b',
  ],
  ['none in a blank field', { parentSessionId: '  ' }, null],
  [
    'the session’s own word before its metadata’s',
    { projection: { legacy: { ownerSessionId: 'c' } }, metadata: { ...place, parentSessionId: 'd' } },
    'c',
  ],
  ['the metadata’s parent', { metadata: { ...place, parentSessionId: 'd', ownerSessionId: 'e' } }, 'd'],
])('the parent of a conversation is %s', (_, row, parentId) => {
  // The rows give no id and rely on sessionRow to make it "a".
  expect(directParentIdOf(sessionsById(row).get('a'))).toBe(parentId);
});

test('a conversation belongs to a persona by itself or by a forebear within reach', () => {
  // Seventeen conversations, "0" to "16", each the child of the next.
  const line = Array.from({ length: LINEAGE_HOP_LIMIT + 1 }, (_, age) => ({
    id: `${age}`,
    parentSessionId: `${age + 1}`,
  }));
  const sessions = sessionsById(
    ...line,
    { id: 'x', parentSessionId: 'y' },
    { id: 'y', parentSessionId: 'x' },
    { id: 'kind', metadata: { ...place, agentKind: 'wobba' } },
    { id: 'owned', metadata: { ...place, wobbaId: 'w' } },
    { id: 'call', metadata: { ...place, liveCallOf: ' main ' } },
  );
  const belongs = (sessionId: string, mainThreadId = 'main') =>
    belongsToWobbaHierarchy({
      sessionId,
      wobbas: [{ mainThreadId, continuationChain: ['earlier', mainThreadId] }],
      threadsByWobba: new Map([['w', [{ threadId: 'task', aliasIds: ['alias'] }]]]),
      sessionsById: sessions,
    });
  expect(['main', 'earlier', 'task', 'alias', 'kind', 'owned', 'call'].filter((id) => !belongs(id))).toEqual(
    [],
  );
  // "x" and "y" are each other's parent, so the walk has to stop at an id it has already visited.
  expect(['x', 'unknown', '   '].filter((id) => belongs(id))).toEqual([]);
  // The walk looks at 16 ids, the starting one included: from "0" it reaches "15" but not "16".
  expect([belongs('0', '15'), belongs('0', '16')]).toEqual([true, false]);
});

// A conversation without liveCallOf is looked up as an empty id, which would match the persona's
// empty mainThreadId if empty ids weren't refused first.
test('a persona without a main thread claims no conversation', () => {
  expect(belongsToWobbaHierarchy({ sessionId: 'plain', wobbas: [{ mainThreadId: '' }] })).toBe(false);
});

// An empty name counts as given, and it decides even without a session id.
test('whatever is shown under a persona belongs to it', () => {
  expect(belongsToWobbaHierarchy({ sessionId: null, wobbaName: '' })).toBe(true);
  expect(belongsToWobbaHierarchy({ sessionId: 'a' })).toBe(false);
});
