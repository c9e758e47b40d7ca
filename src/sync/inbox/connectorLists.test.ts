/*
 * Checks how lists fold at the limit of five rows, which fields a search looks at, and which
 * states of a static source count as set up.
 */
import { expect, test } from 'vitest';
import { isConnectedStaticState, matchesConnectorQuery, previewRows } from './connectorLists';

test('a folded group shows five rows, an open one all', () => {
  const rows = [1, 2, 3, 4, 5, 6];
  expect(previewRows(rows, false)).toEqual({ rows: [1, 2, 3, 4, 5], hasMore: true });
  expect(previewRows(rows, true)).toEqual({ rows, hasMore: false });
  // Exactly five rows fit, so nothing is hidden.
  expect(previewRows(rows.slice(1), false).hasMore).toBe(false);
});

test('a query matches any field that is a text; blanks match everything', () => {
  // The number 7 isn't a text and doesn't match "7".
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
