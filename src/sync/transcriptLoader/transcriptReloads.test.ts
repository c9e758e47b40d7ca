import { expect, test, vi } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { storage } from '../store/storage';
import { sessionRow, textRecord } from '../store/testRecords.fixture';
import { addLiveSubscriber, removeLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { openLoading } from './loading.fixture';
import { TranscriptReloads } from './transcriptReloads';

/** Session "a" is loaded, on a machine without a cursor. The test ends the reloads. */
function setUp() {
  const { loading } = openLoading({ capabilities: [] });
  storage.getState().upsertSessionMessages('a', [textRecord(1)]);
  const clock = manualClock();
  const loads = requestsByHand<unknown[], void>();
  const visibleLoads = {
    loadVisibleSessionMessages: loads.ask,
    emptyTranscriptAwaitsList: () => false,
    deferEmptyCatchUp: async () => {},
  };
  const sessionsSync = { invalidate: () => {}, invalidateAndAwait: async () => {} };
  const reloads = new TranscriptReloads({ ...loading, sessionsSync, visibleLoads }, clock);
  const end = async () => {
    loads.next().answer();
    await settled();
  };
  return { loading, clock, reloads, end, running: loads.waiting };
}

test('requests that follow each other cause one reload, 750 ms after the last of them', () => {
  const { clock, reloads, running } = setUp();
  for (let wish = 0; wish < 3; wish++) {
    reloads.reloadSessionMessages('a');
    clock.pass(250);
  }
  clock.pass(499);
  expect(running).toHaveLength(0);
  clock.pass(1);
  expect(running.map(({ args }) => args)).toEqual([
    ['a', { force: true, silent: true, preserveViewport: true, reason: 'canonical-reload' }],
  ]);
});

test('reloads keep their distance', async () => {
  const { clock, reloads, end, running } = setUp();
  reloads.reloadSessionMessages('a');
  clock.pass(750);
  await end();
  clock.pass(1000);
  reloads.reloadSessionMessages('a');
  clock.pass(999);
  expect(running).toHaveLength(0);
  clock.pass(1);
  expect(running).toHaveLength(1);
});

test('requests during a reload cause one more after it', async () => {
  const { clock, reloads, end, running } = setUp();
  reloads.reloadSessionMessages('a');
  clock.pass(750);
  for (let wish = 0; wish < 2; wish++) {
    reloads.reloadSessionMessages('a');
    clock.pass(2000);
  }
  expect(running).toHaveLength(1);
  await end();
  clock.pass(750);
  expect(running).toHaveLength(1);
  await end();
  clock.pass(10_000);
  expect(running).toHaveLength(0);
});

test('nothing is reloaded that was never loaded, or that belongs to another account by now', () => {
  const { loading, clock, reloads, running } = setUp();
  storage.getState().applySessions([sessionRow({ id: 'b' })]);
  reloads.reloadSessionMessages('b');
  reloads.reloadSessionMessages('a');
  loading.transcriptScopes.invalidate();
  clock.pass(10_000);
  expect(running).toHaveLength(0);
});

test('a notification reloads what somebody looks at', () => {
  const { clock, reloads, running } = setUp();
  const receivePushes = () => {
    for (const data of [null, { sessionId: 7 }, { sessionId: 'a' }]) reloads.onForegroundPushReceived(data);
    clock.pass(750);
  };
  receivePushes();
  expect(running).toHaveLength(0);
  addLiveSubscriber('a');
  receivePushes();
  expect(running).toHaveLength(1);
  removeLiveSubscriber('a');
});

test('an evicted transcript does not come back with what was still on its way', async () => {
  const { loading, say, hold, answer, texts } = openLoading();
  say('hello');
  await loading.loadVisibleSessionMessages('a');
  addLiveSubscriber('a');
  hold();
  say('news');
  loading.onSessionDirtyHint('a', { rev: 2 });
  loading.transcriptCursor.hint('a', 2);
  await settled();
  removeLiveSubscriber('a');
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 1 });
  for (let number = 0; number < 9; number++) {
    storage.getState().upsertSessionMessages(`other ${number}`, [textRecord(1)]);
  }
  vi.useRealTimers();
  loading.evictIdleTranscripts();
  expect(texts()).toEqual([]);
  await answer();
  await answer();
  expect(texts()).toEqual([]);
  expect(loading.transcriptCursor.state('a').cursor).toBeNull();
});
