/*
 * Checks how ephemeral updates end up in the store, in calls to the sync engine and in the feature
 * ports. The heartbeat tests build their own `EphemeralUpdates` with a manual clock, so that time
 * passes only when the test says so. The others push a raw payload through the test engine.
 * `takeCalls` tells which sync members were called, and an empty list proves that an update caused
 * no further work.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { EphemeralUpdates } from './ephemeralUpdates';
import { installFeaturePorts } from './featurePorts';
import { liveEngine } from './liveEngine.fixture';

let engine: ReturnType<typeof liveEngine>;

beforeEach(() => {
  engine = liveEngine();
});

const sessions = () => storage.getState().sessions;

test('500 sessions that only send heartbeats change nothing but their last heartbeat', () => {
  const clock = manualClock();
  const { handleEphemeralUpdate } = new EphemeralUpdates(engine.sync, clock);
  const ids = Array.from({ length: 500 }, (_, index) => `s${index}`);
  engine.addSessions(ids.map((id) => sessionRow({ id })));
  const notified = vi.fn();
  // The subscription starts after the sessions were added, so it counts only what the heartbeats
  // cause.
  const end = storage.subscribe(notified);
  const beat = (id: string, second: number, thinking = false) =>
    handleEphemeralUpdate({ type: 'activity', id, active: true, activeAt: second * 1000, thinking });

  // One round per second: 60 rounds of 500 heartbeats, with `activeAt` running from 1000 to
  // 60,000.
  for (let second = 1; second <= 60; second++) {
    for (const id of ids) beat(id, second);
    clock.pass(1000);
  }
  // As long as the flush delay, so that heartbeats still waiting are written before the checks.
  clock.pass(2000);
  expect([engine.takeCalls(), notified.mock.calls]).toEqual([[], []]);
  expect(sessions().get('s7')?.activeAt).toBe(60_000);

  // `thinking` turns true, which is news. Without any further passing of the clock, subscribers
  // are notified once, and `thinkingAt` takes the heartbeat's own time, 61 × 1000.
  beat('s7', 61, true);
  expect(notified).toHaveBeenCalledOnce();
  expect(sessions().get('s7')).toMatchObject({ thinking: true, thinkingAt: 61_000 });
  end();
});

test('a heartbeat that brings news is written at once, together with the pending ones of other sessions', () => {
  const { handleEphemeralUpdate } = new EphemeralUpdates(engine.sync, manualClock());
  engine.addSessions(['a', 'b'].map((id) => sessionRow({ id })));
  const beat = (id: string, activeAt: number, change: object = {}) =>
    handleEphemeralUpdate({ type: 'activity', id, active: true, activeAt, thinking: false, ...change });
  // No session has the id `gone`. Its heartbeat must be skipped and must not create a row.
  for (const id of ['a', 'b', 'gone']) beat(id, 5);
  beat('a', 6);
  // The second heartbeat of `a` brings nothing new, so it waits, and the row still has the time of
  // the first.
  expect(sessions().get('a')?.activeAt).toBe(5);
  beat('b', 6, { backgroundRunCount: 2 });
  beat('b', 7, { active: false });
  // Both changes of `b` cause a write of their own. The pending heartbeat of `a` went out along
  // with them, but it was set in place, so `a` is not named in the calls.
  expect(engine.takeCalls()).toEqual(['applySessions b', 'applySessions b']);
  expect(sessions().get('a')?.activeAt).toBe(6);
  // The last heartbeat of `b` carried no run count, so the 2 from the one before it is kept.
  expect(sessions().get('b')).toMatchObject({ active: false, presence: 7, backgroundRunCount: 2 });
  expect(sessions().has('gone')).toBe(false);
});

const machineActivity = (id: string, active: boolean) =>
  engine.push('ephemeral', { type: 'machine-activity', id, active, activeAt: 50 });

// The columns are the case's name, the machine, the `active` values reported in turn, and the
// calls expected from all of them together. Both listed machines start as active, so a first
// `false` is a change and a first `true` is not. Session `ended` runs on `m` too, but is not
// connected and must not show up in any call.
test.each<[string, string, boolean[], string[]]>([
  ['another machine goes offline, reported twice', 'm', [false, false], ['applySessions a']],
  ['it comes back', 'm', [false, true], ['applySessions a', 'sessionsSync']],
  ['it was there all the time', 'm', [true], []],
  ['this device’s own machine', 'here', [false, true], []],
  ['a machine that is not in the list', 'unlisted', [false, true], ['applySessions c']],
])('presence: %s', async (_name, id, news, calls) => {
  const machine = { seq: 1, createdAt: 1, updatedAt: 1, active: true, activeAt: 1, metadata: null };
  const versions = { metadataVersion: 0, hostState: null, hostStateVersion: 0 };
  const { applyMachines, setLocalMachineId } = storage.getState();
  applyMachines(['m', 'here'].map((listed) => ({ id: listed, ...machine, ...versions })));
  setLocalMachineId('here');
  const on = (machineId: string) => ({ path: '/', host: '', machineId });
  engine.addSessions([
    sessionRow({ id: 'a', metadata: on('m') }),
    sessionRow({ id: 'ended', metadata: on('m'), connected: false }),
    sessionRow({ id: 'b', metadata: on('here') }),
    sessionRow({ id: 'c', metadata: on('unlisted') }),
  ]);
  for (const active of news) await machineActivity(id, active);
  expect(engine.takeCalls()).toEqual(calls);
  // Presence updates a listed machine but does not add one, so the unlisted machine still has no
  // entry afterwards.
  expect(storage.getState().machines.get(id)?.active).toBe(id === 'unlisted' ? undefined : news.at(-1));
});

test('usage reported again under its key replaces the earlier record', async () => {
  const tokens = { total: 3, input: 1, output: 2, cache_creation: 0, cache_read: 0 };
  const cost = { total: 0.3, input: 0.1, output: 0.2 };
  // Both reports share the key `k` and differ only in timestamp and total. A single record with
  // the values of the second must remain.
  for (const total of [3, 4]) {
    const usage = { type: 'usage', id: 'a', key: 'k', timestamp: total, tokens: { ...tokens, total }, cost };
    await engine.push('ephemeral', usage);
  }
  expect(storage.getState().localProxyUsage.records).toEqual({
    k: {
      key: 'k',
      sessionId: 'a',
      timestamp: 4,
      totalTokens: 4,
      inputTokens: 1,
      outputTokens: 2,
      cacheCreationTokens: 0,
      cacheReadTokens: 0,
      totalCostYuan: 0.3,
      inputCostYuan: 0.1,
      outputCostYuan: 0.2,
    },
  });
});

test('a call’s frame reaches its listeners whole', async () => {
  const emitLiveCallFrame = vi.fn();
  installFeaturePorts({ emitLiveCallFrame });
  // `of` is an extra field. It must still be there when the frame arrives, so parsing may not
  // strip what it does not know.
  const frame = { type: 'live-call', action: 'ring', callUuid: 'c', timestamp: 1, of: 'tomorrow' };
  await engine.push('ephemeral', frame);
  // A frame with the action `busy` does not get through, so the listener has been called once,
  // with the first frame only.
  await engine.push('ephemeral', { ...frame, action: 'busy' });
  expect(emitLiveCallFrame).toHaveBeenCalledExactlyOnceWith(frame);
});
