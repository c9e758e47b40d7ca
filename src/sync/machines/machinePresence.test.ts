import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { noteTime } from '@/utils/otherClocks';
import {
  freezePresenceClock,
  holdPresenceUntilResync,
  isMachineOnline,
  isMachineReachable,
  mergeMachinePresence,
  presenceNow,
  resetPresenceClockForTests,
  sessionFanoutKey,
  setPresenceTransportConnected,
  thawPresenceClock,
} from './machinePresence';

const left = 1_000_000;
const back = left + 600_000;
const sentAt = Date.UTC(2030, 0, 1);

function startClocks(deviceAheadMs: number): void {
  vi.useFakeTimers({ now: sentAt + deviceAheadMs });
  onTestFinished(() => {
    vi.useRealTimers();
    noteTime('server', Date.now());
  });
  noteTime('server', sentAt);
}

beforeEach(() => {
  resetPresenceClockForTests();
});

test.each([
  [{ id: 'm', active: true, activeAt: left - 89_999 }, true],
  [{ id: 'm', active: true, activeAt: left - 90_000 }, false],
  [{ id: 'm', active: false, activeAt: left }, false],
  [{ id: 'm', active: true }, false],
])('%j is online: %s', (machine, isOnline) => {
  expect(isMachineOnline(machine, left)).toBe(isOnline);
  expect(isMachineReachable(machine, 'm', left)).toBe(true);
});

test.each([
  ['two minutes fast', 120_000],
  ['a day behind', -86_400_000],
])('on a device whose clock is %s, a machine is online while its heartbeats come', (_case, aheadMs) => {
  startClocks(aheadMs);
  const machine = { id: 'm', active: true, activeAt: sentAt };
  vi.advanceTimersByTime(89_000);
  expect(isMachineOnline(machine)).toBe(true);
  vi.advanceTimersByTime(2000);
  expect(isMachineOnline(machine)).toBe(false);
});

test('after a trip to the background presence stands still until it has been refreshed', () => {
  freezePresenceClock(left);
  freezePresenceClock(left + 5);
  holdPresenceUntilResync(back);
  thawPresenceClock(back - 1);
  expect(presenceNow(back + 14_999)).toBe(left);
  thawPresenceClock(back);
  expect(presenceNow(back + 2)).toBe(back + 2);

  freezePresenceClock(back + 3);
  holdPresenceUntilResync(back + 4);
  expect(presenceNow(back + 4 + 15_000)).toBe(back + 4 + 15_000);
});

test('presence does not stand still until a clock that was set back has caught up', () => {
  freezePresenceClock(left);
  holdPresenceUntilResync(back);
  expect(presenceNow(back - 3_600_000)).toBe(back - 3_600_000);
});

test('a list that arrives in the background does not start the clock', () => {
  freezePresenceClock(left);
  thawPresenceClock(left - 1);
  expect(presenceNow(back)).toBe(left);
});

test('while the socket is down nothing starts the clock', () => {
  setPresenceTransportConnected(false, left);
  holdPresenceUntilResync(left + 1);
  thawPresenceClock(left + 2);
  expect(presenceNow(back)).toBe(left);

  setPresenceTransportConnected(true, back);
  setPresenceTransportConnected(true, back + 10_000);
  expect(presenceNow(back + 14_999)).toBe(left);
  expect(presenceNow(back + 15_000)).toBe(back + 15_000);
});

test('a heartbeat that came after the list was built wins over the list', () => {
  const stored = { id: 'm', active: true, activeAt: 2, seq: 1 };
  expect(mergeMachinePresence({ ...stored, activeAt: 1, seq: 2 }, stored)).toBe(stored);
  expect(mergeMachinePresence({ ...stored, seq: 2 }, stored).seq).toBe(2);
  expect(mergeMachinePresence(stored, undefined)).toBe(stored);
});

test('the fan-out key names the machines whose sessions can be listed', () => {
  const now = Date.now();
  const machines = {
    b: { id: 'b', active: true, activeAt: now },
    a: { id: 'a', active: true, activeAt: now },
    mine: { id: 'mine', active: false, activeAt: 0 },
  };
  expect(sessionFanoutKey(machines, 'mine')).toBe('a,b,mine');
  expect(sessionFanoutKey({ mine: machines.mine }, null)).toBe('');
});
