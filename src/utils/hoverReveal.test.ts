/*
 * Feeds pointer events to a hover controller and compares the reported changes with an expected
 * list. The controller's timers run on a clock that moves when `pass` is called, so a delay of 120
 * ms can be checked to the millisecond. Because `changes` keeps each reported value in order, a
 * missing or doubled report fails a test too.
 */
import { expect, test } from 'vitest';
import { createHoverController, type HoverEvent } from './hoverReveal';
import { manualClock } from './manualClock.fixture';

function hover(hideDelayMs: number) {
  const clock = manualClock();
  const changes: boolean[] = [];
  const { dispatch, dispose } = createHoverController({
    hideDelayMs,
    onHoveredChange: (hovered) => changes.push(hovered),
    // The clock hands back a function that cancels, and that function serves as the timer handle
    // which `clearTimer` calls.
    setTimer: (run, ms) => clock.after(ms, run),
    clearTimer: (cancel) => cancel(),
  });
  const on = (type: HoverEvent['type']) => dispatch({ type });
  return { on, dispose, changes, pass: clock.pass };
}

test("a pointer that returns in time doesn't end the hover", () => {
  const { on, pass, changes } = hover(120);
  on('enter');
  on('leave');
  pass(100);
  on('moveInside');
  pass(1000);
  expect(changes).toEqual([true]);
});

test('without a return the hover ends once, after the delay, or at once where there is none', () => {
  const slow = hover(120);
  slow.on('enter');
  slow.on('leave');
  slow.pass(60);
  // Leaving again must not restart the delay: 60 + 59 = 119 ms is still a hover, and one more
  // reaches 120.
  slow.on('moveOutside');
  slow.pass(59);
  expect(slow.changes).toEqual([true]);
  slow.pass(1);
  expect(slow.changes).toEqual([true, false]);

  const quick = hover(0);
  quick.on('enter');
  quick.on('leave');
  expect(quick.changes).toEqual([true, false]);
});

test('a reset ends the hover and its timer, and does nothing without one', () => {
  const { on, pass, changes } = hover(120);
  on('reset');
  on('enter');
  on('leave');
  on('reset');
  on('enter');
  // Had the reset left the first timer running, it would add a second `false` here.
  pass(1000);
  expect(changes).toEqual([true, false, true]);
});

test('nothing happens after the end', () => {
  const { on, dispose, pass, changes } = hover(120);
  on('enter');
  on('leave');
  dispose();
  pass(1000);
  expect(changes).toEqual([true]);
});
