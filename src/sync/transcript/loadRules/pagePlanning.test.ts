/*
 * Checks as two tables which kind of page a request asks for and from where, and then how the page
 * that arrives is published. Each case spreads a small change over a base input, so a row shows
 * just the fields that decide its outcome. The expected plans are compared whole.
 */
import { expect, test } from 'vitest';
import { planPagePublication, planPageRequest } from './pagePlanning';

/**
 * With this base the plan is an older page before 70. The offset of 50 matters once the intent is
 * "latest": above 0 the request still pages backwards, at 0 it asks for the tail.
 */
const older = { intent: 'older', initialOffset: 50, useV2Window: true, residentNextBeforeSeq: 70 } as const;

test.each([
  { place: 'around a message', change: { aroundMessageId: 'm' }, plan: { kind: 'anchor', beforeSeq: null } },
  { place: 'for older ones', change: {}, plan: { kind: 'older', beforeSeq: 70 } },
  { place: 'by offset', change: { useV2Window: false }, plan: { kind: 'older', beforeSeq: null } },
  { place: 'at the end', change: { residentNextBeforeSeq: null }, plan: { kind: 'older', beforeSeq: null } },
  {
    place: 'from an offset on',
    change: { intent: 'latest' as const },
    plan: { kind: 'older', beforeSeq: 70 },
  },
  {
    place: 'for the newest',
    change: { intent: 'latest' as const, initialOffset: 0 },
    plan: { kind: 'tail', beforeSeq: null },
  },
])('a page requested $place', ({ change, plan }) => {
  expect(planPageRequest({ ...older, ...change })).toEqual(plan);
});

/**
 * Shares "b" with the window, so the unchanged page joins it. Without the cast, `kind` would widen
 * to string and no longer fit the input type.
 */
const tail = {
  kind: 'tail' as 'tail' | 'older' | 'anchor',
  resetViewport: false,
  epochReset: false,
  residentCanonicalIds: new Set(['a', 'b']),
  pageRowIds: ['b', 'c'],
  residentIsPlaceholder: false,
  residentHasNewer: false,
};

// An empty page counts as touching unless the window is empty too. A new epoch is decided before
// the kind, so even an older page then replaces the window.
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
