/*
 * Feeds deltas into held activities and checks what comes out. The held time is 100 throughout, so
 * a delta's own time shows whether it is older, simultaneous or newer. Beyond single deltas, the
 * tests cover sequences, rows from a list, which are passed on as heartbeats, and local channel
 * events, which are translated into deltas.
 */
import { describe, expect, test } from 'vitest';
import {
  type ActivityDelta,
  localChannelActivityDelta,
  reduceSessionActivity,
  reduceSessionActivitySequence,
  reduceSnapshotBusy,
  type SessionActivity,
} from './sessionActivity';

const idle: SessionActivity = { thinking: false, thinkingAt: 100 };
const running: SessionActivity = { thinking: true, thinkingAt: 100 };
const awaitingUser: SessionActivity = { thinking: false, thinkingAt: 100, thinkingStatus: 'requires_action' };

describe('a delta', () => {
  // Only a time below the held one is outdated, so a turn's end at 100 still applies to a state of
  // 100. A repeated turn start moves the time on to 300, although the activity stays the same.
  test.each<[string, SessionActivity, ActivityDelta, SessionActivity]>([
    ['starts a turn', idle, { kind: 'turn-start', at: 200 }, { thinking: true, thinkingAt: 200 }],
    ['of the same time counts', running, { kind: 'turn-end', at: 100 }, { thinking: false, thinkingAt: 100 }],
    [
      'confirms a running turn',
      running,
      { kind: 'turn-start', at: 300 },
      { thinking: true, thinkingAt: 300 },
    ],
    [
      'has a heartbeat report compression',
      running,
      { kind: 'heartbeat', at: 200, thinking: true, thinkingStatus: 'compressing' },
      { thinking: true, thinkingAt: 200, thinkingStatus: 'compressing' },
    ],
    [
      'has a heartbeat end a turn, and not invent a wait for the user',
      running,
      { kind: 'heartbeat', at: 200, thinking: false, thinkingStatus: 'requires_action' },
      { thinking: false, thinkingAt: 200 },
    ],
  ])('%s', (_name, state, delta, expected) => {
    // `toEqual` ignores keys whose value is undefined, so an expected state without
    // `thinkingStatus` also asserts that the old status was cleared.
    expect(reduceSessionActivity(state, delta)).toEqual(expected);
  });

  test.each<[string, SessionActivity, ActivityDelta]>([
    ['that is older', running, { kind: 'turn-end', at: 99 }],
    [
      'that repeats the held activity as a heartbeat',
      running,
      { kind: 'heartbeat', at: 200, thinking: true },
    ],
    [
      'of an idle agent while the user is waited for',
      awaitingUser,
      { kind: 'heartbeat', at: 200, thinking: false },
    ],
  ])('%s changes nothing', (_name, state, delta) => {
    // `toBe` demands the very same object. The sequence reducer relies on this, as it tells a
    // change by comparing references.
    expect(reduceSessionActivity(state, delta)).toBe(state);
  });
});

test('a sequence reports whether a turn started or was confirmed on the way', () => {
  const startAndEnd: ActivityDelta[] = [
    { kind: 'turn-start', at: 200 },
    { kind: 'turn-end', at: 300 },
  ];
  // The start at 200 sets the flag, and the end at 300 doesn't take it back, though the final
  // state is idle. In the second sequence the state changes as well, but to one that isn't
  // thinking, so the flag stays false.
  expect(reduceSessionActivitySequence(idle, startAndEnd)).toEqual({
    state: { thinking: false, thinkingAt: 300 },
    sawActiveTransition: true,
  });
  expect(reduceSessionActivitySequence(running, [{ kind: 'turn-end', at: 200 }]).sawActiveTransition).toBe(
    false,
  );
});

test('the row of a list counts as a heartbeat of its time, and without a time only for a new session', () => {
  expect(reduceSnapshotBusy(idle, { thinking: true, thinkingAt: 200 })).toEqual({
    thinking: true,
    thinkingAt: 200,
  });
  // A missing time is read as 0, and with an activity already held such a row can't be placed in
  // time, so it is ignored. Without a held one, the row's own values are taken, with false and 0
  // for what it lacks.
  expect(reduceSnapshotBusy(idle, { thinking: true })).toEqual(idle);
  expect(reduceSnapshotBusy(undefined, {})).toEqual({ thinking: false, thinkingAt: 0 });
});

test('of the events of the local channel only the end of a message changes the activity', () => {
  expect(localChannelActivityDelta('finished', 5)).toEqual({ kind: 'turn-end', at: 5 });
  expect(localChannelActivityDelta('started', 5)).toBeNull();
});
