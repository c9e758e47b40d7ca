/*
 * These tests cover the rules that decide which images of a row are mounted, how they are shrunk,
 * cached and queued, and when a row counts as seen. The cache is shared by the whole module, so
 * each test that uses it clears it first. The queue and the visibility store are created anew in
 * their tests.
 */
import { describe, expect, it, vi } from 'vitest';
import { imagePixelSize } from '@/utils/imagePixelSize';
import { thumbResize } from './chatThumb';
import { imageRowWindow } from './imageRowWindow';
import { createLimitedQueue } from './limitedQueue';
import {
  clearResolvedImageCache,
  getCachedResolvedImage,
  setCachedResolvedImage,
} from './resolvedImageCache';
import { createRowVisibilityStore } from './rowVisibilityStore';

// A cell and its gap take 128. At the offset 200 the view ends at 500, so cells 1 to 3 are
// visible, and one more on each side gives 0 to 4. An offset far beyond the end still keeps the
// last cells.
it.each([
  [0, { first: 0, last: 3 }],
  [200, { first: 0, last: 4 }],
  [256, { first: 1, last: 5 }],
  [9000, { first: 8, last: 9 }],
])('mounts the cells around the offset %i', (offset, window) => {
  expect(imageRowWindow({ count: 10, offset, viewport: 300, cell: 120, gap: 8 })).toEqual(window);
});

/**
 * A PNG states its width before its height, but a JPEG frame states the height first. That is why
 * the wide JPEG below has 01f4 (500) before 03e8 (1000).
 */
const png = (size: string) => `89504e470d0a1a0a0000000d49484452${size}`;
const frame = (size: string) => `ffc2001108${size}030000`;

// The shorter side is brought down to 360, and null leaves a picture as it is because that side is
// no longer than this. Without a usable size, the width is set to 360.
it.each([
  ['a wide PNG', png('000003e8000001f4'), { height: 360 }],
  ['a narrow PNG', png('00000168000007d0'), null],
  ['a PNG without width', png('00000000000001f4'), { width: 360 }],
  ['a wide JPEG with a table and fill bytes', `ffd8ffc400040000ffff${frame('01f403e8')}`, { height: 360 }],
  ['a small JPEG', `ffd8${frame('00640064')}`, null],
  ['a broken JPEG', `ffd800${frame('00640064')}`, { width: 360 }],
  ['nothing', '', { width: 360 }],
])('shrinks %s by its header', (_what, hex, resize) => {
  expect(thumbResize(imagePixelSize(Buffer.from(hex, 'hex')))).toEqual(resize);
});

describe('the cache of images', () => {
  const MI = 1024 * 1024;
  // Each lookup also marks the image as recently used, so calling this changes the order of later
  // removals.
  const cached = (...keys: string[]) => keys.filter((key) => getCachedResolvedImage(key));

  it('removes the least recently used of 65 images', () => {
    clearResolvedImageCache();
    for (let index = 0; index < 64; index++) setCachedResolvedImage(`${index}`, 'uri');
    // Reading image 0 moves it to the end, which leaves 1 as the oldest when the 65th arrives.
    getCachedResolvedImage('0');
    setCachedResolvedImage('64', 'uri');
    expect(cached('0', '1', '2', '64')).toEqual(['0', '2', '64']);
  });

  it('stays within its maximum length, and refuses an image that is too long', () => {
    clearResolvedImageCache();
    // Four images of 2 Mi characters fill the cache's 8 Mi, so the fifth pushes out a.
    for (const key of 'abcde') setCachedResolvedImage(key, 'x'.repeat(2 * MI));
    // The refusal comes before the old entry is removed, so e keeps its earlier address.
    setCachedResolvedImage('e', 'x'.repeat(2 * MI + 1));
    expect(cached(...'abcde')).toEqual([...'bcde']);
    expect(getCachedResolvedImage('e')?.length).toBe(2 * MI);
  });
});

it('starts the next task as soon as one is aborted, and never starts one that was aborted while it waited', async () => {
  const queue = createLimitedQueue(1);
  const leaving = new AbortController();
  const never = vi.fn(() => new Promise(() => {}));
  const aborted = [queue.schedule(never, leaving.signal), queue.schedule(never, leaving.signal)];
  const failing = queue.schedule(() => Promise.reject(new Error('broken')));
  const last = queue.schedule(async () => 'done');
  expect(queue.stats()).toEqual({ running: 1, pending: 3 });

  // Nothing is awaited before this, so the first task is only called after the abort, in a
  // microtask. The second is dropped without a call, though its turn comes while the signal's
  // listeners are still running.
  leaving.abort();
  expect(await Promise.allSettled([...aborted, failing, last])).toMatchObject([
    { reason: { name: 'AbortError' } },
    { reason: { name: 'AbortError' } },
    { reason: { message: 'broken' } },
    { value: 'done' },
  ]);
  expect(never).toHaveBeenCalledOnce();
  // A task gives up its place before its promise settles, so the counts are already back at zero
  // here.
  expect(queue.stats()).toEqual({ running: 0, pending: 0 });
});

it('notifies a row once when it becomes visible, and remembers it', () => {
  const store = createRowVisibilityStore();
  const listener = vi.fn();
  store.subscribe('a', listener);
  for (const rows of [['a'], ['a', 'b'], []]) store.setVisible(rows);
  expect(listener).toHaveBeenCalledOnce();
  // The method is passed without its store, so it must work without "this". Row a still counts
  // after it has left the view.
  expect(['a', 'c'].map(store.hasBeenVisible)).toEqual([true, false]);
});
