/*
 * Checks when `InflightDedupe` shares a running call and when it starts a new one, with requests
 * that the test answers or fails by hand.
 */
import { expect, test } from 'vitest';
import { requestsByHand } from '@/sync/transcript/windowSync/requestsByHand.fixture';
import { InflightDedupe } from './InflightDedupe';

test('identical requests share one call and its outcome, and the next one after it gets a new call', async () => {
  const calls = requestsByHand<[], string>();
  const dedupe = new InflightDedupe<string>();
  const ask = (offset: number) => dedupe.run(`page ${offset}`, calls.ask);

  const both = [ask(0), ask(0)];
  const other = ask(50);
  expect(dedupe.size()).toBe(2);
  calls.next().answer('newest');
  calls.next().answer('older');
  expect(await Promise.all([...both, other])).toEqual(['newest', 'newest', 'older']);
  expect(dedupe.size()).toBe(0);

  // The retry runs in a `catch` callback, after the failed call has been forgotten, so it starts a
  // second call instead of joining the failed one.
  const asksAgain = ask(0).catch(() => ask(0));
  const shares = ask(0);
  calls.next().fail();
  await expect(shares).rejects.toThrow('unreachable');
  calls.next().answer('second');
  expect(await asksAgain).toBe('second');
});

test('a call from before `clear` neither answers new callers nor removes their call when it ends', async () => {
  const calls = requestsByHand<[], string>();
  const dedupe = new InflightDedupe<string>();
  const before = dedupe.run('a', calls.ask);
  dedupe.clear();
  const after = dedupe.run('a', calls.ask);
  calls.next().answer('old');
  expect(await before).toBe('old');
  // The old call has ended by now, but the key held a different promise, so that entry stayed.
  expect(dedupe.run('a', calls.ask)).toBe(after);
});
