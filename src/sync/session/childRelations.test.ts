/*
 * Feeds session rows through a real store and derives the child threads from what it holds, so a
 * change in how the store merges rows can show up here too.
 */
import { expect, test } from 'vitest';
import { createStorage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import type { IncomingSession } from '../store/types';
import { childRelations, relationHeaderStatus } from './childRelations';

function relationsOf(rows: Partial<IncomingSession>[], furtherParentIds?: string[]) {
  const store = createStorage();
  store.getState().applySessions(rows.map(sessionRow));
  return childRelations([...store.getState().sessions.values()], 'main', furtherParentIds);
}

const visibility = {
  showInHistory: true,
  showInWorkItems: false,
  showInBackgroundRuns: false,
  ephemeral: false,
};

// "main" is owned by "earlier" yet isn't listed, being a parent itself. "elsewhere" is left out
// because its lineage outranks its owner. "unowned" stays out although an empty id is among the
// further parents, and its parentSessionId isn't consulted.
test('a conversation’s threads are listed with those of the conversations it continues', () => {
  // The blank path is trimmed to nothing, so "old" is expected without a workdir.
  const metadata = { path: ' ', host: 'h', summary: { text: 'Taxes' } };
  const relations = relationsOf(
    [
      { id: 'main', ownerSessionId: 'earlier' },
      { id: 'old', createdAt: 1, ownerSessionId: 'earlier', metadata },
      { id: 'new', createdAt: 2, projection: { lineage: { parentThreadId: 'main' } }, thinking: true },
      {
        id: 'archived',
        ownerSessionId: 'main',
        projection: { visibility: { ...visibility, archived: true } },
      },
      { id: 'unowned', ownerSessionId: '', parentSessionId: 'main' },
      { id: 'elsewhere', projection: { lineage: { parentThreadId: 'other' } }, ownerSessionId: 'main' },
    ],
    ['earlier', ''],
  );
  expect(relations).toEqual([
    { threadId: 'new', title: 'new', status: 'running', createdAt: 2, workdir: '/work' },
    { threadId: 'old', title: 'Taxes', status: 'done', createdAt: 1 },
  ]);
  expect(relationHeaderStatus(relations)).toEqual({ kind: 'running', count: 1, threadIds: ['new'] });
  // Without its first entry the list holds only the finished thread.
  expect(relationHeaderStatus(relations.slice(1))).toBeNull();
});
