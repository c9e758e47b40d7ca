/*
 * Checks the sorting of cache entries into buckets, the sums made from them and the choice of what
 * to delete, all on one list.
 */
import { expect, test } from 'vitest';
import { directDeleteTargets, freedBytes, summarizeDeviceCache } from './deviceCachePlan';

const entry = (name: string, isDirectory: boolean, bytes: number) => ({ name, isDirectory, bytes });
/**
 * The two unusable sizes add nothing, so `temp` is 3 + 4 = 7. Their files are still deleted
 * directly, because that choice ignores size.
 */
const ENTRIES = [
  entry('session-files', true, 100),
  entry('image_manager_disk_cache', true, 20),
  entry('ImagePicker', true, 3),
  entry('session-files', false, 4),
  entry('photo.jpg', false, Number.NaN),
  entry('broken.jpg', false, -50),
  entry('.lock', false, 1000),
  entry('WebView', true, 2000),
];

test('only what can be fetched or created again counts as cleanable, and only leftovers are deleted directly', () => {
  const summary = summarizeDeviceCache(ENTRIES);
  expect(summary).toEqual({
    totalBytes: 3127,
    cleanableBytes: 127,
    buckets: { sessionFiles: 100, images: 20, temp: 7, other: 3000 },
  });
  expect(directDeleteTargets(ENTRIES)).toEqual(ENTRIES.slice(2, 6));
  expect(freedBytes(summary, summarizeDeviceCache([]))).toBe(127);
  expect(freedBytes(summarizeDeviceCache([]), summary)).toBe(0);
});
