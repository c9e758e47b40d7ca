/*
 * Loads units of dependency ids through a `ToolGroupDetailCache` whose reads wait until a test
 * answers them and whose clock is moved by hand. The requested ids tell what was cached, shared or
 * read again, and the returned messages tell what a load makes of the rows. `setUp` gives each
 * test its own cache, so that no entry passes from one to another.
 */
import { expect, test } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import type { NormalizedMessage } from '../transcript/records/normalizedMessage';
import { agent, call, result, text } from '../transcript/reducer/testRecords.fixture';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { ToolGroupDetailCache } from './toolGroupDetailCache';

const unit = (...dependencyIds: string[]) => ({ dependencyIds });

function setUp() {
  const clock = manualClock();
  const reads = requestsByHand<[sessionId: string, ids: readonly string[]], NormalizedMessage[]>();
  const details = new ToolGroupDetailCache(reads.ask, clock);
  /** Answers the oldest read with the rows that it requests, as far as they exist. */
  const answer = async (rowOf: (id: string) => NormalizedMessage | null = (id) => agent(id, 1, text(id))) => {
    const { args, answer } = reads.next();
    // A `null` becomes an empty list, which `flatMap` drops, so that a missing row shortens the
    // answer.
    answer(args[1].flatMap((id) => rowOf(id) ?? []));
    await settled();
    return args[1];
  };
  return { clock, reads, details, answer };
}

test('a group of 300 finished calls shows all of them, though one read returns no more than 500 rows', async () => {
  const { details, answer } = setUp();
  const units = Array.from({ length: 300 }, (_, index) => unit(`c${index}`, `r${index}`));
  const load = details.load('a', units);
  const rowOf = (id: string) =>
    id.startsWith('c') ? agent(id, 1, call(`call ${id}`)) : agent(id, 2, result(`call c${id.slice(1)}`));
  // 300 units of 2 ids make 600, which take a read of 500 and one of 100.
  expect([(await answer(rowOf)).length, (await answer(rowOf)).length]).toEqual([500, 100]);
  const messages = await load;
  expect(messages).toHaveLength(300);
  expect(messages.every((message) => message.kind === 'tool-call' && message.tool.result === 'done')).toBe(
    true,
  );
});

test('two views that open a group share its load, and its failure', async () => {
  const { details, reads, answer } = setUp();
  const failed = [details.load('a', [unit('1')]), details.load('a', [unit('1')])];
  reads.next().fail();
  for (const load of failed) await expect(load).rejects.toThrow('unreachable');

  const first = details.load('a', [unit('1'), unit('2')]);
  const second = details.load('a', [unit('3'), unit('2')]);
  // Unit '2' is already on its way for the first load, so that the second requests only '3'.
  expect([await answer(), await answer()]).toEqual([['1', '2'], ['3']]);
  expect((await first).map(({ realID }) => realID)).toEqual(['1', '2']);
  expect((await second).map(({ realID }) => realID)).toEqual(['3', '2']);
  expect(reads.waiting).toHaveLength(0);
});

test('details that are not looked at for a minute are loaded again, and so are those of a cleared session', async () => {
  const { clock, details, reads, answer } = setUp();
  const open = async (sessionId: string) => {
    const load = details.load(sessionId, [unit('1')]);
    // A load that needs a read has requested it by the time `load` returns, so that this tells a
    // cached unit from one that must be read.
    const isRead = reads.waiting.length > 0;
    if (isRead) await answer();
    expect(await load).toHaveLength(1);
    return isRead;
  };
  expect([await open('a'), await open('ab')]).toEqual([true, true]);
  clock.pass(59_999);
  expect(await open('a')).toBe(false);
  clock.pass(59_999);
  // 'a' was last opened 59,999 ms ago, but 'ab' 119,998 ms ago, so that only 'ab' has expired.
  details.release();
  expect([await open('a'), await open('ab')]).toEqual([false, true]);
  details.clearSession('a');
  // The entry of 'ab' stays, though its id begins with that of the cleared session.
  expect([await open('a'), await open('ab')]).toEqual([true, false]);
});

test('what is too big to cache, or did not come whole, is requested each time', async () => {
  const { details, answer } = setUp();
  const rowOf = (id: string) => {
    if (id === 'gone') return null;
    return agent(id, 1, text(id === 'big' ? 'x'.repeat(1024 * 1024 + 1) : 'x'.repeat(1024 * 1024)));
  };
  const units = [unit('big'), unit('1', 'gone'), unit('fits')];
  // The second round no longer requests 'fits', which was cached. Unit '1' is requested whole
  // again, since 'gone' had no row.
  for (const expected of [
    ['big', '1', 'gone', 'fits'],
    ['big', '1', 'gone'],
  ]) {
    const load = details.load('a', units);
    expect(await answer(rowOf)).toEqual(expected);
    expect((await load).map(({ realID }) => realID)).toEqual(['fits']);
  }
});

test('the oldest details go when all together are too big', async () => {
  const { details, answer } = setUp();
  const load = details.load(
    'a',
    ['1', '2', '3', '4', '5'].map((id) => unit(id)),
  );
  await answer((id) => agent(id, 1, text('x'.repeat(1024 * 1024))));
  // Five texts of 1,048,576 characters are too much together, four are not. The first unit is
  // dropped even though this very load asked for it.
  expect((await load).map(({ realID }) => realID)).toEqual(['2', '3', '4', '5']);
});
