/*
 * Checks how a transcript's load state moves through overlapping fetches, and how an open decides
 * from it whether to load again. That decision compares the list row now with the row at the last
 * successful load. Fixed times are passed in wherever the age of a load matters.
 */
import { expect, test } from 'vitest';
import {
  beginFetch,
  canonicalReloadDelay,
  canReuseResidentTailOnOpen,
  canSkipOpenFetch,
  endFetch,
  isFresh,
  isLoadedAfterWrite,
  listWatermarkOf,
  residentNewestAt,
} from './transcriptFreshness';

const unloaded = {
  inflightFetches: 0,
  isSyncing: false,
  isLoaded: false,
  lastNetworkLoadAt: 0,
  networkLoadListWatermark: null,
  relayError: null,
};
const list = { updatedAt: 100, seq: 5, lastReplyTurnId: 'turn 1' };

test('a transcript is syncing until its last fetch has ended, and loaded once one has', () => {
  const both = beginFetch(beginFetch(unloaded));
  expect(isLoadedAfterWrite(both)).toBe(false);
  // One of two fetches ends, so the count falls to 1 and the transcript is both loaded and still
  // syncing.
  const one = endFetch(both, { succeeded: true, listWatermark: list }, 1000);
  expect(one).toMatchObject({ isSyncing: true, isLoaded: true, networkLoadListWatermark: list });
  // At 15,999 the load of time 1000 is 14,999 ms old. One millisecond later it has reached the
  // maximum age, which no longer counts as fresh.
  expect(isFresh(one, 15_000, 15_999)).toBe(true);
  expect(isFresh(one, 15_000, 16_000)).toBe(false);

  // A failure keeps the time of the last success, but its error alone makes the transcript stale,
  // although the load is just 1000 ms old.
  const failed = endFetch(one, { succeeded: false, relayError: 'load_failed' }, 2000);
  expect(failed).toMatchObject({ isSyncing: false, relayError: 'load_failed', lastNetworkLoadAt: 1000 });
  expect(isFresh(failed, 15_000, 2000)).toBe(false);
  // The count stays at 0 when there is no fetch left to end, and a failure without a text keeps
  // the earlier error.
  expect(endFetch(failed, { succeeded: false })).toMatchObject({
    inflightFetches: 0,
    relayError: 'load_failed',
  });
  expect(endFetch(failed, { succeeded: true }, 3000)).toMatchObject({
    relayError: null,
    networkLoadListWatermark: null,
  });
});

test('without a fetch under way, a write of messages loads the transcript', () => {
  expect(isLoadedAfterWrite(unloaded)).toBe(true);
});

// The newest resident message can raise the time of the load: with 150 on both sides the list is
// not ahead. It doesn't raise the sequence number, so 6 against 5 still loads. A null reply in the
// list is no news.
test.each([
  { news: 'nothing new', change: {}, skips: true },
  { news: 'a later change', change: { updatedAt: 101 }, skips: false },
  {
    news: 'a change as old as the newest message here',
    change: { updatedAt: 150 },
    newestAt: 150,
    skips: true,
  },
  { news: 'a later record', change: { seq: 6 }, newestAt: 150, skips: false },
  { news: 'another reply', change: { lastReplyTurnId: 'turn 2' }, skips: false },
  { news: 'no reply', change: { lastReplyTurnId: null }, skips: true },
])('an open after the list showed $news', ({ change, newestAt = 0, skips }) => {
  const input = { list: { ...list, ...change }, loadedAt: list, residentNewestAt: newestAt };
  expect(canSkipOpenFetch({ ...input, canReuseResidentTail: true })).toBe(skips);
  expect(canSkipOpenFetch({ ...input, canReuseResidentTail: false })).toBe(false);
  // Without a watermark there is nothing to compare with, so a reusable window is enough.
  expect(canSkipOpenFetch({ ...input, canReuseResidentTail: true, loadedAt: null })).toBe(true);
});

test('only a fresh window at the newest end is used again', () => {
  expect(canReuseResidentTailOnOpen({ fresh: true })).toBe(true);
  expect(canReuseResidentTailOnOpen({ fresh: false })).toBe(false);
  expect(canReuseResidentTailOnOpen({ fresh: true, windowDirection: 'older' })).toBe(false);
  expect(canReuseResidentTailOnOpen({ fresh: true, hasNewerMessages: true })).toBe(false);
});

// NaN and infinity become 0 before the maximum is taken; otherwise a single NaN would make the
// whole result NaN.
test('a time that is no number counts for nothing', () => {
  expect(
    listWatermarkOf({ updatedAt: Number.NaN, seq: Number.POSITIVE_INFINITY, lastUserMessageAt: 7 }),
  ).toEqual({
    updatedAt: 7,
    seq: 0,
    lastReplyTurnId: null,
  });
  expect(residentNewestAt([{ createdAt: 3 }, { createdAt: Number.NaN }, { createdAt: 2 }])).toBe(3);
});

test('reloads keep their distance', () => {
  expect(canonicalReloadDelay(undefined, 5000, 750, 2000)).toBe(750);
  expect(canonicalReloadDelay(4500, 5000, 750, 2000)).toBe(1500);
  expect(canonicalReloadDelay(1000, 5000, 750, 2000)).toBe(750);
});
