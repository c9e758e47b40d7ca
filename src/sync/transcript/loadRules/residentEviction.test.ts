/*
 * Checks which transcripts are chosen for eviction once protected, loading and empty ones are set
 * aside. What remains is ordered from the latest touched, and everything beyond the limit goes.
 */
import { expect, test } from 'vitest';
import type { DisplayMessage } from '../reducer/reducerTypes';
import { selectEvictableSessions } from './residentEviction';

const messages: DisplayMessage[] = [{ kind: 'user-text', id: 'm', createdAt: 1, text: 'hi' }];
const touchedAt = (lastTouchedAt: number) => ({ messages, lastTouchedAt, inflightFetches: 0 });

test('the transcripts untouched for the longest time go; protected, loading and empty ones do not count', () => {
  const entries = new Map([
    ['protected', touchedAt(0)],
    ['loading', { ...touchedAt(0), inflightFetches: 1 }],
    ['empty', { ...touchedAt(0), messages: [] }],
    ['newest', touchedAt(9)],
    ['tie b', touchedAt(5)],
    ['tie a', touchedAt(5)],
    ['oldest', touchedAt(1)],
  ]);
  const protectedIds = new Set(['protected']);
  expect(selectEvictableSessions(entries, protectedIds)).toEqual([]);
  expect(selectEvictableSessions(entries, protectedIds, 4)).toEqual([]);
  // The four candidates sort as newest, tie a, tie b, oldest. Equal times are ordered by id, so
  // the result doesn't depend on the map's order; the first two stay.
  expect(selectEvictableSessions(entries, protectedIds, 2)).toEqual(['tie b', 'oldest']);
});
