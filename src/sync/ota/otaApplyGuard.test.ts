/*
 * Exercises the guard as plain functions from one state to the next, with times passed in as small
 * numbers. A failure is made by marking an update and settling while another one, or none, is
 * running.
 */
import { expect, test } from 'vitest';
import {
  applyFailedBefore,
  EMPTY_GUARD,
  guardStateText,
  markApplying,
  type OtaGuardState,
  PENDING_TTL_MS,
  parseGuardState,
  settleOnLaunch,
} from './otaApplyGuard';

/**
 * Marked at 0 and settled at 1 with nothing running: the ids differ and the mark is fresh, so one
 * failure is counted.
 */
const failOnce = (state: OtaGuardState, id: string) =>
  settleOnLaunch(markApplying(state, id, 0), null, 1).state;

test('only the latest 20 failed updates are remembered', () => {
  const ids = Array.from({ length: 21 }, (_, index) => `u${index}`);
  // `u0` fails twice, but setting a key again keeps its place in the Map. It is therefore still
  // the oldest when `u20` makes 21 entries, and is the one cut off.
  const state = ids.reduce(failOnce, failOnce(EMPTY_GUARD, 'u0'));
  expect([...state.failures.keys()]).toEqual(ids.slice(1));
});

test('a restart long ago says nothing of its update', () => {
  const pending = markApplying(EMPTY_GUARD, ' A ', 0);
  expect(settleOnLaunch(pending, 'b', PENDING_TTL_MS + 1)).toEqual({ state: EMPTY_GUARD, failedId: null });
  // The limit itself still counts as recent; only one millisecond more makes the mark too old.
  expect(settleOnLaunch(pending, 'b', PENDING_TTL_MS).failedId).toBe('a');
});

test('the state outlasts a launch; an update without an id leaves it as it is', () => {
  const state = markApplying(failOnce(EMPTY_GUARD, 'A'), 'b', 5);
  expect(guardStateText(state)).toBe('{"pending":{"updateId":"b","at":5},"failures":{"a":1}}');
  expect(parseGuardState(guardStateText(state))).toEqual(state);
  // A blank id returns the same object, so the earlier mark for `b` survives.
  expect(markApplying(state, ' ', 6)).toBe(state);
  expect([' A ', 'b', '', null].map((id) => applyFailedBefore(state, id))).toEqual([
    true,
    false,
    false,
    false,
  ]);
});

test.each([
  [null, EMPTY_GUARD],
  ['{', EMPTY_GUARD],
  ['null', EMPTY_GUARD],
  [
    '{"pending":{"updateId":"a"},"failures":{"AB":2,"c":0,"d":"1"}}',
    { pending: null, failures: new Map([['ab', 2]]) },
  ],
])('what can’t be read of a stored state counts as empty: %s', (text, state) => {
  expect(parseGuardState(text)).toEqual(state);
});
