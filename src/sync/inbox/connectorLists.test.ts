import { expect, test } from 'vitest';
import { isConnectedStaticState, matchesConnectorQuery, previewRows } from './connectorLists';

test('a folded group shows five rows, a search all that it finds', () => {
  const rows = [1, 2, 3, 4, 5, 6];
  expect(previewRows(rows, false, false)).toEqual({ rows: [1, 2, 3, 4, 5], hasMore: true });
  expect(previewRows(rows, false, true)).toEqual({ rows, hasMore: false });
  expect(previewRows(rows, true, false)).toEqual({ rows, hasMore: false });
  expect(previewRows(rows.slice(1), false, false).hasMore).toBe(false);
});

test('a query matches any field that is a text; blanks match everything', () => {
  expect([
    matchesConnectorQuery(' '),
    matchesConnectorQuery(' MAI', undefined, 'Email'),
    matchesConnectorQuery('7', 7, null),
  ]).toEqual([true, true, false]);
  expect(['connecting', 'stopped', 'checking', 'not-connected'].map(isConnectedStaticState)).toEqual([
    true,
    true,
    false,
    false,
  ]);
});
