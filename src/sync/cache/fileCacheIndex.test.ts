/*
 * Checks the functions of the cache index on small indexes made by hand, without a disk or a
 * relay. A change returns a new index and leaves the old one as it was, so a test reassigns its
 * variable to build on a change, or leaves it alone to try one out.
 */
import { expect, test } from 'vitest';
import {
  cachedBytes,
  cacheFileName,
  coverage,
  createEntry,
  emptyIndex,
  type FileCacheIndex,
  fullCoverage,
  parseIndex,
  planEviction,
  recordProgress,
  recordRange,
  upsertEntry,
} from './fileCacheIndex';

const MIB = 1_048_576;

function indexOf(files: { key: string; size: number; lastAccess?: number }[]): FileCacheIndex {
  return files.reduce((index, { key, size, lastAccess = 1 }) => {
    const entry = createEntry(key, `${key}.txt`, { size, mtimeMs: 1, mime: 'text/plain' });
    return upsertEntry(index, { ...entry, lastAccess });
  }, emptyIndex());
}

test.each([
  ['/home/ada/report.PDF', '.pdf'],
  ['archive.tar.gz', '.gz'],
  ['src.d/Makefile', ''],
  ['.env', '.env'],
  ['a.verylongextension', '.verylong'],
  ['x.c++', '.c'],
  ['attachment/m%201/o1/thumb', ''],
])('the slot of %s is named by its key and ends in "%s"', (path, extension) => {
  // The first half is the hash of the key alone and so is fixed for "abc"; the second is only
  // checked for its form. The path contributes nothing but the extension.
  expect(cacheFileName('abc', path)).toMatch(
    new RegExp(`^1a47e90b[0-9a-f]{8}${extension.replace('.', '\\.')}$`),
  );
});

test('an index is read back as it was written, without the entries and fields that make no sense', () => {
  const index = recordRange(indexOf([{ key: 'a', size: 10 }]), 'a', [4, 6], 5);
  expect(parseIndex(JSON.stringify(index))).toEqual(index);

  const { a } = index.entries;
  // Only the first entry can be saved: 99 is cut to the size 10, and its three ranges all count as
  // empty. The others lack a file name, a size or everything, and are dropped.
  const stored = {
    kept: { ...a, mime: 7, bytesCached: 99, ranges: [[5, 4], [1, 'x'], 3] },
    nameless: { ...a, fileName: undefined },
    sizeless: { ...a, size: null },
    nothing: null,
  };
  const { ranges: _ranges, ...rest } = { ...a };
  expect(parseIndex(JSON.stringify({ v: 1, entries: stored }))).toEqual({
    v: 1,
    entries: { kept: { ...rest, key: 'kept', mime: 'application/octet-stream', bytesCached: 10 } },
  });
  for (const foreign of [null, '{', '3', '{"v":2,"entries":{}}', '{"v":1,"entries":null}']) {
    expect(parseIndex(foreign)).toEqual(emptyIndex());
  }
});

test('a download from the start and the jumps of a player add up', () => {
  let index = indexOf([{ key: 'a', size: 100 }]);
  const covered = () => Object.values(index.entries).map((entry) => [coverage(entry), fullCoverage(entry)]);
  // The jump runs past the end of the 100 bytes, so it counts as 80 to 99. With the first 50
  // bytes, that makes 70.
  index = recordRange(index, 'a', [80, 120], 2);
  index = recordProgress(index, 'a', 50, 3);
  expect(covered()).toEqual([
    [
      [
        [0, 49],
        [80, 99],
      ],
      false,
    ],
  ]);
  expect(index.entries.a).toMatchObject({ bytesCached: 50, lastAccess: 3 });
  expect(Object.values(index.entries).map(cachedBytes)).toEqual([70]);

  expect(recordRange(index, 'a', [50, 60], 4).entries.a?.bytesCached).toBe(61);
  index = recordProgress(index, 'a', 100, 4);
  expect(covered()).toEqual([[[[0, 99]], true]]);
  expect(recordProgress(index, 'unknown', 1, 5)).toBe(index);
});

test('the files used longest ago make room, but never the one that needs it', () => {
  // The file in need has the oldest access time, so only its key protects it. With a limit of 100
  // MiB, its own 200 stay even though they don't fit.
  const index = indexOf([
    { key: 'new', size: 200 * MIB, lastAccess: 0 },
    { key: 'b', size: 300 * MIB, lastAccess: 2 },
    { key: 'a', size: 600 * MIB, lastAccess: 1 },
  ]);
  const evicted = (maxBytes: number) => planEviction(index, maxBytes, 'new').map(({ key }) => key);
  expect(evicted(1024 * MIB)).toEqual(['a']);
  expect(evicted(1100 * MIB)).toEqual([]);
  expect(evicted(100 * MIB)).toEqual(['a', 'b']);
});
