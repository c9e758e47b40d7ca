/*
 * Runs the cache writer on a fake clock with a save that fails each time, and compares what it
 * tried to write. One session goes through a page, rows that follow it, and a second page that
 * arrives before the last rows are written. The ids carry the ledger places, so that `saved` can
 * list each write as numbers.
 */
import { afterEach, expect, test, vi } from 'vitest';
import * as messageCache from '../cache/messageCache';
import type { PersistedRow } from '../transcript/records/persistedRows';
import { TranscriptCacheSync } from './transcriptCacheSync';

const saveCache = vi.spyOn(messageCache, 'saveCache').mockRejectedValue(new Error('full'));
const rows = (...seqs: number[]): PersistedRow[] =>
  seqs.map((seq) => ({ id: `row ${seq}`, seq, createdAt: seq, role: 'user', text: '' }));
const saved = () =>
  saveCache.mock.calls.map(([, messages, options]) => [
    messages.map(({ id }) => Number(id.slice(4))),
    options?.hasOlderMessages,
  ]);

afterEach(() => {
  vi.useRealTimers();
  saveCache.mockClear();
});

test('what follows the newest page is kept with it, and a page that comes meanwhile counts alone', async () => {
  vi.useFakeTimers();
  const optimisticDelivery = { onUpsert: () => {}, projectSubmissions: () => {} };
  const cache = new TranscriptCacheSync({ optimisticDelivery });
  const page = { offset: 0, hasOlderMessages: false, ownsCommit: () => true };
  cache.persistAppended('a', rows(1));
  cache.persistWhenIdle('a', rows(3, 2, 1), page);
  await vi.advanceTimersByTimeAsync(10);
  // Row 4 comes twice within the delay, and is written once.
  cache.persistAppended('a', rows(4));
  cache.persistAppended('a', rows(4, 5));
  await vi.advanceTimersByTimeAsync(5000);
  // Rows 1 to 55 are known now, but a page holds 50: 1 to 5 fall out, and so older messages exist.
  cache.persistAppended('a', rows(...Array.from({ length: 50 }, (_, index) => index + 6)));
  await vi.advanceTimersByTimeAsync(5000);
  cache.persistAppended('a', rows(56));
  // Replaces the page for which row 56 waits, so that row's timer writes nothing.
  cache.persistWhenIdle('a', rows(2, 1), page);
  await vi.advanceTimersByTimeAsync(5000);
  expect(saved()).toEqual([
    [[3, 2, 1], false],
    [[1, 2, 3, 4, 5], false],
    [Array.from({ length: 50 }, (_, index) => index + 6), true],
    [[2, 1], false],
  ]);
  // A guard around the guard of the last write would keep the rows of every write in memory.
  const guards = saveCache.mock.calls.slice(0, 3).map(([, , options]) => options?.ownsCommit);
  expect(new Set(guards).size).toBe(1);
});
