/*
 * Pins down the arithmetic and the choices behind loading a transcript by pages: which kind of
 * page to request, whether a received page replaces the resident rows, and how far the delivered
 * rows reach. The functions are called with plain values and no store, so the tables can vary one
 * condition at a time against a base case.
 */
import { expect, test } from 'vitest';
import {
  deliveredRowCountAfterPage,
  mergeMessagePagination,
  nextOlderOffset,
  planPagePublication,
  planPageRequest,
} from './pagePlanning';

const older = { intent: 'older', initialOffset: 50, useV2Window: true, residentNextBeforeSeq: 70 } as const;

// The cursor 70 is passed on only for older rows within a V2 window. A request for the latest rows
// counts as one for older rows if its offset isn't 0, which is why offset 50 still yields the
// cursor.
test.each([
  { asked: 'around a message', change: { aroundMessageId: 'm' }, plan: { kind: 'anchor', beforeSeq: null } },
  { asked: 'for older ones', change: {}, plan: { kind: 'older', beforeSeq: 70 } },
  { asked: 'by offset', change: { useV2Window: false }, plan: { kind: 'older', beforeSeq: null } },
  { asked: 'at the end', change: { residentNextBeforeSeq: null }, plan: { kind: 'older', beforeSeq: null } },
  {
    asked: 'from an offset on',
    change: { intent: 'latest' as const },
    plan: { kind: 'older', beforeSeq: 70 },
  },
  {
    asked: 'for the newest',
    change: { intent: 'latest' as const, initialOffset: 0 },
    plan: { kind: 'tail', beforeSeq: null },
  },
])('a page asked $asked', ({ change, plan }) => {
  expect(planPageRequest({ ...older, ...change })).toEqual(plan);
});

/**
 * The page shares row 'b' with the window, so by default the two are contiguous and the window can
 * stay.
 */
const tail = {
  kind: 'tail' as 'tail' | 'older' | 'anchor',
  resetViewport: false,
  epochReset: false,
  residentCanonicalIds: new Set(['a', 'b']),
  pageRowIds: ['b', 'c'],
  residentIsPlaceholder: false,
};

// A newest page that shares no row with the window replaces it, as rows may be missing in between,
// while an empty page is no sign of a gap. An older page may lack a shared row and still leaves
// the window, unless a new epoch began.
test.each([
  { page: 'that touches the window', change: {}, adopts: true, replaces: false },
  { page: 'without rows', change: { pageRowIds: [] }, adopts: true, replaces: false },
  { page: 'behind a gap', change: { pageRowIds: ['x'] }, adopts: true, replaces: true },
  {
    page: 'for an empty window',
    change: { residentCanonicalIds: new Set<string>() },
    adopts: true,
    replaces: true,
  },
  { page: 'over a cached window', change: { residentIsPlaceholder: true }, adopts: true, replaces: true },
  { page: 'that resets the view', change: { resetViewport: true }, adopts: true, replaces: true },
  { page: 'around a message', change: { kind: 'anchor' as const }, adopts: false, replaces: true },
  {
    page: 'of older rows',
    change: { kind: 'older' as const, pageRowIds: ['x'] },
    adopts: false,
    replaces: false,
  },
  {
    page: 'of a new epoch',
    change: { kind: 'older' as const, epochReset: true },
    adopts: true,
    replaces: true,
  },
])('a page $page', ({ change, adopts, replaces }) => {
  expect(planPagePublication({ ...tail, ...change })).toEqual({
    adoptRevision: adopts,
    replaceResident: replaces,
  });
});

test('a newest page says nothing about the older end of a longer window', () => {
  const resident = { oldestSeq: 120, hasOlderMessages: false };
  // The page ends at 0 + 50, short of 120, so its `hasMore` must not overwrite what is known about
  // the older end.
  expect(mergeMessagePagination(resident, { offset: 0, count: 50, hasMore: true })).toEqual(resident);
  // This page reaches 100 + 50 = 150, beyond 120, so both values now come from it.
  expect(mergeMessagePagination(resident, { offset: 100, count: 50, hasMore: true })).toEqual({
    oldestSeq: 150,
    hasOlderMessages: true,
  });
  expect(mergeMessagePagination(undefined, { offset: 0, count: 3, hasMore: false })).toEqual({
    oldestSeq: 3,
    hasOlderMessages: false,
  });
});

test('the delivered rows only grow, until a page starts anew', () => {
  expect(deliveredRowCountAfterPage(100, { offset: 0, count: 50, reset: false })).toBe(100);
  expect(deliveredRowCountAfterPage(100, { offset: 100, count: 50, reset: false })).toBe(150);
  expect(deliveredRowCountAfterPage(100, { offset: 0, count: 50, reset: true })).toBe(50);
  // A count of 0 is a real count and wins over `oldestSeq`, which serves only when the count is
  // absent.
  expect(nextOlderOffset({ deliveredRowCount: 0, oldestSeq: 9 })).toBe(0);
  expect(nextOlderOffset({ oldestSeq: 9 })).toBe(9);
});
