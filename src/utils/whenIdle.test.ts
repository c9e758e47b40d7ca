/*
 * Checks the queue by key with fake timers, then with an idle callback that the test fires itself.
 * The map of waiting functions outlives a test, so each test runs what it has queued.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { whenIdle } from './whenIdle';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('only the newest function waits under a key, and another can wait once it has run', () => {
  const runs: string[] = [];
  whenIdle(() => runs.push('old'), { key: 'a' });
  whenIdle(
    () => {
      runs.push('new');
      whenIdle(() => runs.push('next'), { key: 'a' });
    },
    { key: 'a' },
  );
  whenIdle(() => runs.push('other'), { key: 'b' });
  expect(runs).toEqual([]);
  vi.runAllTimers();
  // 'new' takes over the turn of 'old'. The key is freed before its function runs, so 'next' gets
  // a turn of its own.
  expect(runs).toEqual(['new', 'other', 'next']);
});

test('the platform says when it is idle, where it can', () => {
  let becomeIdle = () => {};
  vi.stubGlobal('requestIdleCallback', (run: () => void) => {
    becomeIdle = run;
  });
  const run = vi.fn();
  whenIdle(run, { key: 'a' });
  vi.runAllTimers();
  expect(run).not.toHaveBeenCalled();
  becomeIdle();
  expect(run).toHaveBeenCalledTimes(1);
});
