/*
 * Checks when automatic pins pause and for how long, with made-up times instead of a clock. Each
 * guard state is passed on to the next call, since the length of a pause depends on the one before
 * it.
 */
import { expect, test } from 'vitest';
import { canPin, emptyPinGuardState, observePostPin, type PinGuardState, recordPin } from './pinGuard';

const A = { from: 100.4, target: 500 };
const B = { from: 200, target: 600 };

/**
 * Records all pins at the same moment, so only their number and order count.
 */
const pinned = (pins: (typeof A)[], at: number, guard = emptyPinGuardState()) =>
  pins.reduce((current, pin) => recordPin(current, pin, at), guard);

test('the third equal pin pauses automatic pins, but no explicit ones', () => {
  expect(pinned([A, B, A, B], 1000).backoffUntil).toBe(0);
  // 99.6 and 100.4 both round to 100, so this is the third pin from 100 to 500, and the pause ends
  // at 1000 + 400.
  const guard = pinned([A, B, A, B, { ...A, from: 99.6 }], 1000);
  expect([canPin(guard, 1399), canPin(guard, 1400), canPin(guard, 1200, 'explicit')]).toEqual([
    false,
    true,
    true,
  ]);
  expect(recordPin(guard, A, 1200, 'explicit')).toEqual(emptyPinGuardState());
});

test('a pause doubles while the same trouble comes back within a second', () => {
  let guard = emptyPinGuardState();
  const pauseAfter = (calmMs: number, pin = A) => {
    guard = pinned([pin, pin, pin], guard.lastBackoffExpiry + calmMs, guard);
    return guard.lastBackoffMs;
  };
  // 1600 is the longest pause, and 1100 ms of calm begins again at 400.
  expect([900, 900, 900, 900, 1100, 900].map((calmMs) => pauseAfter(calmMs))).toEqual([
    400, 800, 1600, 1600, 400, 800,
  ]);
  expect(pauseAfter(900, B)).toBe(400);
});

test('two undone pins in a row pause, and within that episode one is enough', () => {
  // 4 px from the start is within the tolerance of 8, and 300 ms within the 600 in which a pin is
  // judged.
  const undone = (guard: PinGuardState, from: number, at: number) =>
    observePostPin(recordPin(guard, { from, target: 500 }, at), from + 4, at + 300);
  const once = undone(emptyPinGuardState(), 100, 0);
  const twice = undone(once, 110, 400);
  expect([once.backoffUntil, twice.backoffUntil]).toEqual([0, 1100]);
  // Judged at 1800, 700 ms after the pause ended: the same episode, so the pause is 800.
  expect(undone(twice, 120, 1500).backoffUntil).toBe(2600);
});

test.each([
  ['was not undone', { from: 100, target: 500 }, 495, 300, 0],
  ['was too small to tell', { from: 300, target: 305 }, 300, 300, 0],
  ['is too long ago', { from: 100, target: 500 }, 100, 700, 1],
  ['was left for another place', { from: 100, target: 500 }, 300, 300, 1],
])('a pin that %s is no revert', (_how, pin, offset, laterMs, revertStreak) => {
  // With a streak of 1, one more revert would reach the limit of 2 and pause.
  const guard = recordPin({ ...emptyPinGuardState(), revertStreak: 1 }, pin, 0);
  expect(observePostPin(guard, offset, laterMs)).toMatchObject({
    lastPin: null,
    backoffUntil: 0,
    revertStreak,
  });
});
