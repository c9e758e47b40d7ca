/*
 * Checks how the coalescer merges simultaneous stat calls, which answers it remembers and for how
 * long, and what clearing and a full cache do. Where overlap matters, `manualStat` holds the calls
 * open until the test settles them by index; elsewhere answers come at once and the number of
 * calls tells whether the cache was used.
 */
import { expect, test, vi } from 'vitest';
import { createSessionFileStatCoalescer, type SessionFileStat } from './sessionFileStatCoalescer';

const STAT: SessionFileStat = { success: true, size: 3, mtimeMs: 5 };

function manualStat() {
  const calls: { answer: (stat: SessionFileStat) => void; fail: (error: Error) => void }[] = [];
  const fetch = vi.fn(() => new Promise<SessionFileStat>((answer, fail) => calls.push({ answer, fail })));
  return { fetch, calls };
}

test('callers at the same time share one call and get records of their own', async () => {
  const coalescer = createSessionFileStatCoalescer();
  const { fetch, calls } = manualStat();
  const pending = [coalescer.run('s', 'a', fetch), coalescer.run('s', 'a', fetch)];
  expect(coalescer.inflightCount()).toBe(1);
  // `run` calls `fetch` before its first wait, so the call is already on the list.
  calls[0]?.answer(STAT);
  const [first, second] = await Promise.all(pending);
  expect(first).toEqual(STAT);
  expect(second).toEqual(STAT);
  expect(second).not.toBe(first);
  expect(coalescer.inflightCount()).toBe(0);

  // A failure is shared as well: both callers are rejected after one call.
  const failing = [coalescer.run('s', 'b', fetch), coalescer.run('s', 'b', fetch)];
  calls[1]?.fail(new Error('offline'));
  for (const run of failing) await expect(run).rejects.toThrow('offline');
  expect(fetch).toHaveBeenCalledTimes(2);
});

// A success needs both size and mtime to be remembered. A failure needs a text that says the file
// is missing, which a timeout doesn't.
test.each([
  [STAT, true],
  [{ success: true, size: 3 }, false],
  [{ success: false, error: 'ENOENT: No such file or directory' }, true],
  [{ success: false, error: 'Request timed out' }, false],
])('%o is remembered for half a minute: %s', async (answer, isRemembered) => {
  let now = 0;
  const coalescer = createSessionFileStatCoalescer({ now: () => now });
  const fetch = vi.fn(async () => answer);
  const ask = () => coalescer.run('s', 'a', fetch);
  await ask();
  // One millisecond short of the limit of 30,000.
  now = 29_999;
  expect(await ask()).toEqual(answer);
  expect(fetch).toHaveBeenCalledTimes(isRemembered ? 1 : 2);
  fetch.mockClear();
  now = 60_000;
  await ask();
  expect(fetch).toHaveBeenCalledTimes(1);
  // `fresh` skips an answer that is still valid.
  await coalescer.run('s', 'a', fetch, { fresh: true });
  expect(fetch).toHaveBeenCalledTimes(2);
});

test('a call that a clearing overtook still answers, but leaves nothing behind', async () => {
  const coalescer = createSessionFileStatCoalescer();
  const { fetch, calls } = manualStat();
  const before = coalescer.run('s', 'a', fetch);
  coalescer.clear();
  const after = coalescer.run('s', 'a', fetch);
  calls[0]?.answer({ ...STAT, size: 1 });
  expect(await before).toMatchObject({ size: 1 });
  // The overtaken call must not store its answer, nor remove the newer call from those under way.
  expect(coalescer.size()).toBe(0);
  expect(coalescer.inflightCount()).toBe(1);
  calls[1]?.answer(STAT);
  expect(await after).toEqual(STAT);
});

test('the answer that was used longest ago makes room', async () => {
  const coalescer = createSessionFileStatCoalescer({ maxEntries: 2 });
  const fetch = vi.fn(async () => STAT);
  // With room for two, `a` and `b` are fetched, `a` is used again, and `c` therefore pushes out
  // `b`. The last `a` is still a hit, which makes three calls.
  for (const path of ['a', 'b', 'a', 'c', 'a']) await coalescer.run('s', path, fetch);
  expect(fetch).toHaveBeenCalledTimes(3);
  await coalescer.run('s', 'b', fetch);
  expect(fetch).toHaveBeenCalledTimes(4);
});
