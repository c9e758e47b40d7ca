import { expect, test, vi } from 'vitest';
import { SESSION_UNREACHABLE_AFTER_MS, type SessionProbeResult } from '@/sync/sessionExistence';
import { manualClock } from '@/utils/manualClock.fixture';
import { searchForSession } from './searchForSession';

function setUp() {
  const clock = manualClock();
  const asked: ((outcome: SessionProbeResult['kind']) => void)[] = [];
  const show = vi.fn();
  const end = searchForSession(() => new Promise((answer) => asked.push(answer)), show, clock);
  const answer = async (outcome: SessionProbeResult['kind']) => asked.at(-1)?.(outcome);
  return { clock, asked, show, end, answer };
}

test('it asks again after growing pauses, and goes on when the session counts as out of reach', async () => {
  const { clock, asked, show, answer } = setUp();
  await answer('unknown');
  clock.pass(1000);
  await answer('unknown');
  clock.pass(1999);
  expect(asked).toHaveLength(2);
  clock.pass(SESSION_UNREACHABLE_AFTER_MS);
  expect(asked).toHaveLength(3);
  await answer('notFound');
  expect(show.mock.calls).toEqual([['unreachable'], ['deleted']]);
});

test('an answer that comes after the end shows nothing', async () => {
  const { clock, show, end, answer } = setUp();
  end();
  await answer('notFound');
  clock.pass(SESSION_UNREACHABLE_AFTER_MS);
  expect(show).not.toHaveBeenCalled();
});
