/*
 * Drives `PendingQueueSync` against the app's store while queue reads, transcript lookups and the
 * clock are all worked by hand, so each test fixes the order in which answers and local changes
 * meet. A read's answer is merged into the submissions and may lead to a lookup in `looks`, whose
 * answer decides whether a message is forgotten, fails or stays. `settled` has to stand between
 * the steps, since requests go out and answers are applied asynchronously.
 */
import { beforeEach, expect, test } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { storage } from '../store/storage';
import type { OutboxMessage } from '../submissions/outboxMessage';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { composed, shown } from './outbox.fixture';
import { hasLocalSubmissions, PendingQueueSync } from './pendingQueueSync';
import { keepQueueCopy, loadQueueCopy } from './queueCopy';

const submissions = () => shown().submissions;

/** A machine's queue and transcript that answer when the test wants. */
function setUp() {
  const reads = requestsByHand<[sessionId: string], OutboxMessage[]>();
  const looks = requestsByHand<[sessionId: string, ids: readonly string[]], string[]>();
  const clock = manualClock();
  const queue = new PendingQueueSync(reads.ask, clock);
  queue.setCanonicalProbe(looks.ask);
  // One whole read: the ids are the complete queue, and none means an empty one. It takes the next
  // waiting request, so no other read may be open. A lookup that follows from it is left for the
  // test to answer.
  const read = async (...ids: string[]) => {
    queue.invalidate('a');
    await settled();
    reads.next().answer(ids.map((id) => composed(id)));
    await settled();
  };
  return { queue, reads, looks, read, clock };
}

beforeEach(() => {
  // The store is shared by the tests, and `true` replaces its state instead of merging into it.
  // The saved copy of the queue is not part of that state, which the restart test relies on.
  storage.setState(storage.getInitialState(), true);
});

test('requests during a read make one more, and a read that fails changes nothing', async () => {
  const { queue, reads } = setUp();
  queue.addLocal('a', composed('m'), 'queued');
  queue.invalidate('a');
  await settled();
  // This request and the next both come while the first read is open, and together they cause a
  // single second read.
  const done = queue.invalidateAndAwait('a');
  queue.invalidate('a');
  reads.next().fail();
  await settled();
  reads.next().answer([composed('m'), composed('n')]);
  await done;
  await settled();
  expect(reads.waiting).toEqual([]);
  expect(submissions()).toEqual(['m queued', 'n queued']);
  // An empty session id starts no read.
  queue.invalidate('');
});

test('the answer to an added message serves as a read, also for the notice of the change', async () => {
  const { queue, reads, read } = setUp();
  await read('m');
  const calls = requestsByHand<[], { messages: OutboxMessage[]; dispatched: boolean }>();
  const add = async (notices: number, ...ids: string[]) => {
    queue.addLocal('a', composed('n'), 'queued');
    const added = queue.add('a', 'n', calls.ask);
    // Notices during the call are only counted, so no read may be waiting before the answer has
    // come.
    for (let count = 0; count < notices; count++) queue.invalidate('a');
    await settled();
    expect(reads.waiting).toEqual([]);
    calls.next().answer({ messages: ids.map((id) => composed(id)), dispatched: false });
    await added;
    await settled();
    return reads.waiting.length;
  };
  // One notice was counted and the answer lists 'n', so it covers that one read: 1 > 1 is false
  // and nothing more is requested.
  expect(await add(1, 'm', 'n', 'elsewhere')).toBe(0);
  expect(submissions()).toEqual(['m queued', 'n queued', 'elsewhere queued']);
  // The second notice is of somebody else's change.
  expect(await add(2, 'm', 'n')).toBe(1);
  reads.next().answer([composed('m'), composed('n')]);
  await settled();
  // An older machine sends no queue.
  expect(await add(1)).toBe(1);
});

test('an answer can not undo what was changed while it was on its way', async () => {
  const { queue, reads, read } = setUp();
  await read('withdrawn', 'steered', 'left');
  queue.invalidate('a');
  await settled();
  // The second read is under way, so these changes carry its number, 2. Its answer isn't newer
  // than they are and must leave them alone, while 'left' is merged as usual.
  queue.beginWithdrawal('a', 'withdrawn');
  queue.noteForgotten('a', 'withdrawn');
  queue.noteSending('a', 'steered');
  queue.addLocal('a', composed('new'), 'queued');
  reads.next().answer([composed('withdrawn'), composed('steered'), composed('left')]);
  await settled();
  expect(submissions()).toEqual(['withdrawn forgotten', 'steered sending', 'left queued', 'new queued']);
});

test('a message that left the queue is forgotten once the transcript has it', async () => {
  const { looks, read } = setUp();
  await read('m', 'n');
  await read('n');
  expect(looks.waiting[0]?.args).toEqual(['a', ['m']]);
  // A failed lookup proves nothing, so 'm' stays queued until a later read asks again.
  looks.next().fail();
  await settled();
  expect(submissions()).toEqual(['m queued', 'n queued']);
  await read('m', 'n');
  await read('n');
  // Only 'm' was asked about. 'n' is in the answer too but is still listed, so it must stay
  // queued.
  looks.next().answer(['m', 'n']);
  await settled();
  expect(submissions()).toEqual(['m forgotten', 'n queued']);
  expect(hasLocalSubmissions('a')).toBe(true);
  expect(hasLocalSubmissions('b')).toBe(false);
});

test('a failed message that is further back in the transcript did arrive', async () => {
  const { queue, looks, read } = setUp();
  for (const id of ['old', 'lost']) {
    queue.addLocal('a', composed(id), 'sending');
    queue.noteFailed('a', id);
  }
  await read();
  expect(looks.waiting[0]?.args).toEqual(['a', ['old', 'lost']]);
  // 'lost' is now remembered as never having arrived, so the second read below makes no further
  // lookup for it.
  looks.next().answer(['old']);
  await settled();
  expect(submissions()).toEqual(['old forgotten', 'lost failed']);
  await read();
  expect(looks.waiting).toEqual([]);
});

test('a message that neither queue nor transcript has was withdrawn: on another device, or here without an answer', async () => {
  const { queue, looks, read } = setUp();
  const see = async (answer: 'nothing' | 'no answer') => {
    if (answer === 'nothing') looks.next().answer([]);
    else looks.next().fail();
    await settled();
  };
  for (const id of ['there', 'here']) queue.addLocal('a', composed(id), 'queued');
  await read('there', 'here');
  // Stands for a removal whose answer was lost: the machine may or may not still have the message.
  queue.noteInHostQueue('a', 'here', 'unsure');
  await read();
  await see('no answer');
  expect(submissions()).toEqual(['there queued', 'here queued']);
  await read();
  await see('nothing');
  // Both are gone from queue and transcript. 'there' was missed by two reads in a row and is
  // forgotten; 'here' was being removed on this device, so it fails and stays visible.
  expect(submissions()).toEqual(['there forgotten', 'here failed']);
});

test('a message that was withdrawn elsewhere leaves the queue without any further event', async () => {
  const { queue, reads, looks, read, clock } = setUp();
  queue.addLocal('a', composed('m'), 'queued');
  await read('m');
  await read();
  looks.next().answer([]);
  await settled();
  expect(submissions()).toEqual(['m queued']);
  // After the first miss the message might still be on its way into the transcript. The 3,000 ms
  // timer alone causes the second read, and that second miss settles it.
  clock.pass(3_000);
  await settled();
  reads.next().answer([]);
  await settled();
  looks.next().answer([]);
  await settled();
  expect(submissions()).toEqual(['m forgotten']);
});

test('a stopped session ignores old answers, and later reads count as newer than its submissions', async () => {
  const { queue, reads, read } = setUp();
  await read('m', 'n');
  await read('m', 'n');
  queue.noteForgotten('a', 'm');
  queue.invalidate('a');
  await settled();
  // Read 3 is open at this point. Its empty answer would take 'n' out of the queue if it still
  // counted.
  queue.stop('a');
  reads.next().answer([]);
  await settled();
  expect(submissions()).toEqual(['m forgotten', 'n queued']);
  // The count outlives the stop, so this is read 4. Starting again at 1, it would be older than
  // read 2, which was applied, and be ignored.
  await read('n');
  expect(submissions()).toEqual(['n queued']);
  expect(queue.currentSeq('a')).toBe(4);
});

test('after a restart, what waits on a machine that is away shows until the machine is asked', async () => {
  const queued = (id: string) =>
    ({ id, state: 'queued', inHostQueue: 'listed', payload: composed(id) }) as const;
  const restart = async (...waiting: string[]) => {
    // Without ids nothing is saved, since no change is seen, so `restart()` shows whatever copy
    // the run before it left.
    keepQueueCopy('a', waiting.map(queued));
    storage.setState(storage.getInitialState(), true);
    const { queue, reads, read, clock } = setUp();
    queue.invalidate('a');
    await settled();
    // Reaches the 1,500 ms limit with the request still open, which brings up the copy. The
    // failure after it shows the copy again and must not add anything twice.
    clock.pass(1_500);
    const whileSilent = submissions();
    reads.next().fail();
    await settled();
    expect(submissions()).toEqual(whileSilent);
    return { read };
  };
  const { read } = await restart('m', 'n');
  expect(submissions()).toEqual(['m queued', 'n queued']);
  await read('n');
  expect(submissions()).toEqual(['m forgotten', 'n queued']);

  const next = await restart('o');
  expect(submissions()).toEqual(['o queued']);
  storage.setState(storage.getInitialState(), true);
  // The first answer is an empty queue and the store is empty too, yet the saved 'o' has to go, or
  // the next restart would bring it back.
  await next.read();
  await restart();
  expect(submissions()).toEqual([]);
});

test('the first answer of a machine replaces the copy of its queue, also when it changes nothing here', async () => {
  const { queue, read } = setUp();
  queue.addLocal('a', composed('m'), 'queued');
  // 'm' is listed already, so the read changes nothing and the copy is saved only because this
  // answer is the first.
  queue.noteInHostQueue('a', 'm', 'listed');
  await read('m');
  expect(loadQueueCopy('a')).toMatchObject([{ id: 'm' }]);
});
