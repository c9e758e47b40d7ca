/*
 * Drives one `SessionInterest`, wired once for all tests, over a fake socket and a clock that is
 * moved by hand. Changes go in through the real store and subscription functions. What goes out to
 * the server lands in `interests`, and what goes out to machines waits in `calls` until a test
 * answers it. Since the instance and the subscriptions outlive each test, the cleanup must bring
 * them back to nothing watched and nothing remembered.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { announceMachineReturns } from '../machines/machineReturns';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import type { SocketStatus } from '../store/types';
import {
  addLiveSubscriber,
  currentLiveSubscriberSessionIds,
  onLiveSubscriberOpened,
  removeLiveSubscriber,
} from '../transcript/loadRules/liveSubscription';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import type { Interest } from './interestReport';
import { relayCopyMachineIds, SessionInterest } from './sessionInterest';

const { applySessions, applyDaemonInfo, deleteSession } = storage.getState();

/** The calls to machines wait for the test's answers. */
const calls = requestsByHand<[machineId: string, sessionIds: unknown], unknown>();
const interests: Interest[] = [];
const clock = manualClock();
/** The listeners that were registered with the socket. */
const news = { status: (_: SocketStatus) => {}, reconnected: () => {} };
const endNever = () => () => {};

new SessionInterest(
  {
    hasServerCapability: () => true,
    emitWithOptionalAck: (_, payload) => interests.push(payload as Interest) > 0,
    machineRPC: (machineId, _, { sessionIds }) => calls.ask(machineId, sessionIds),
    onServerCapabilities: endNever,
    onStatusChange: (listener) => {
      news.status = listener;
      return endNever();
    },
    onReconnected: (listener) => {
      news.reconnected = listener;
      return endNever();
    },
  },
  clock,
).wire();

/**
 * Passes the whole delay after which a change of subscribers is flushed; less would leave it
 * scheduled.
 */
const flush = async () => {
  clock.pass(50);
  await settled();
};
const accept = async () => {
  const { args, answer } = calls.next();
  answer(null);
  await settled();
  return args;
};
const sessionOn = (machineId: string | undefined, id: string, metadataVersion = 1) =>
  sessionRow({ id, metadata: { path: '/work', host: 'desk', machineId }, metadataVersion });

beforeEach(() => {
  applySessions([sessionOn('m', 'a'), sessionOn('m', 'b')]);
  interests.length = 0;
});
afterEach(async () => {
  for (const sessionId of currentLiveSubscriberSessionIds()) removeLiveSubscriber(sessionId);
  for (const sessionId of ['a', 'b']) deleteSession(sessionId);
  // Makes the machines' lists forgotten before the flush runs. Otherwise a machine that had
  // accepted ['a'] would now be sent an empty list, and that call would stay unanswered.
  news.status('disconnected');
  await flush();
  expect(calls.waiting).toHaveLength(0);
});

test('a machine is sent the list of its watched sessions when that has changed, also to an empty one', async () => {
  addLiveSubscriber('a');
  addLiveSubscriber('a');
  addLiveSubscriber('b');
  removeLiveSubscriber('b');
  await flush();
  expect(await accept()).toEqual(['m', ['a']]);
  removeLiveSubscriber('a');
  await flush();
  // One of the two subscribers of 'a' is left, so that the list is still ['a'] and nothing is
  // sent.
  expect(calls.waiting).toHaveLength(0);
  removeLiveSubscriber('a');
  await flush();
  expect(await accept()).toEqual(['m', []]);
  expect(interests.map(({ sessionIds }) => sessionIds)).toEqual([['a'], []]);
});

test('a delayed list can not arrive after a newer one, and a failed one is sent with the next change', async () => {
  addLiveSubscriber('a');
  await flush();
  addLiveSubscriber('b');
  await flush();
  removeLiveSubscriber('a');
  await flush();
  // The first call is unanswered, so that later lists are held back. Of these, only the newest
  // goes out: ['a', 'b'] is skipped, and ['b'] follows ['a'].
  expect(calls.waiting).toHaveLength(1);
  expect([await accept(), await accept()]).toEqual([
    ['m', ['a']],
    ['m', ['b']],
  ]);

  addLiveSubscriber('a');
  await flush();
  calls.next().fail();
  await flush();
  // A failure starts no retry; the list waits for the next flush, here that of the reconnection.
  expect(calls.waiting).toHaveLength(0);
  news.reconnected();
  expect(await accept()).toEqual(['m', ['b', 'a']]);
});

test('after a lost connection everything is sent again, also what was being accepted when it was lost', async () => {
  addLiveSubscriber('a');
  await flush();
  news.status('disconnected');
  // This answer belongs to the lost connection, so that it does not count as an acceptance of
  // ['a'].
  await accept();
  news.status('connected');
  news.reconnected();
  expect(await accept()).toEqual(['m', ['a']]);
  expect(interests).toHaveLength(2);
});

test('a machine that was away is sent its list again', async () => {
  addLiveSubscriber('a');
  await flush();
  calls.next().fail();
  await settled();
  announceMachineReturns(new Set(['m', 'n']), []);
  expect(await accept()).toEqual(['m', ['a']]);
  // The list has just been accepted, but a return makes it forgotten, so that the same one goes
  // out again.
  announceMachineReturns(new Set(['m']), []);
  expect(await accept()).toEqual(['m', ['a']]);
});

test('a session whose machine becomes known while it is on screen is announced again, and only then', async () => {
  const opened: string[] = [];
  const end = onLiveSubscriberOpened((sessionId) => opened.push(sessionId));
  deleteSession('a');
  addLiveSubscriber('a');
  addLiveSubscriber('b');
  await flush();
  await accept();
  applySessions([sessionOn(undefined, 'a')]);
  expect(opened).toEqual(['a', 'b']);
  applySessions([sessionOn('n', 'a', 2)]);
  expect(opened).toEqual(['a', 'b', 'a']);
  expect(await accept()).toEqual(['n', ['a']]);
  // 'a' had a known machine before, 'n', so that this move changes the lists of both machines but
  // is not announced.
  applySessions([sessionOn('m', 'a', 3)]);
  expect([await accept(), await accept()]).toEqual([
    ['m', ['a', 'b']],
    ['n', []],
  ]);
  expect(opened).toHaveLength(3);
  end();
});

test('machines that can continue a transcript are reported to the server as soon as they say so', () => {
  applyDaemonInfo('old', { version: '1', capabilities: [] });
  interests.length = 0;
  // A change of daemon info is published without the flush delay, so that the clock need not move.
  applyDaemonInfo('new', { version: '1', capabilities: ['transcript-cursor.v1'] });
  expect(interests).toEqual([{ sessionIds: [], relayCopyMachineIds: ['new'] }]);
  // The ids run from 1200 down to 1000. Sorted and cut to 200, they are 1000 to 1199, and 1200 is
  // left out.
  const many = Array.from({ length: 201 }, (_, index) => String(1000 + index)).reverse();
  const info = { version: '1', capabilities: ['transcript-cursor.v1'] };
  const infos = new Map(many.map((id) => [id, info]));
  expect(relayCopyMachineIds(infos)).toEqual(many.reverse().slice(0, 200));
});
