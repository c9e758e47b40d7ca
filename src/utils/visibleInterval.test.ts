/*
 * Moves a manual clock and a mocked app state through one long timeline, and counts the runs after
 * each step.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { manualClock } from './manualClock.fixture';
import { visibleInterval } from './visibleInterval';

/**
 * The mock's factory is hoisted above the imports, so the state it uses must be hoisted with it.
 */
const app = vi.hoisted(() => ({ active: true, listeners: new Set<(active: boolean) => void>() }));
vi.mock('@/platform/appState', () => ({
  isAppActive: () => app.active,
  watchAppState: (listener: (active: boolean) => void) => {
    app.listeners.add(listener);
    return () => app.listeners.delete(listener);
  },
}));

function show(active: boolean) {
  app.active = active;
  for (const listener of app.listeners) listener(active);
}
afterEach(() => show(true));

test('runs at intervals while the app is visible, and once on its return if it was due', () => {
  const clock = manualClock();
  const run = vi.fn();
  const stop = visibleInterval(run, 60, clock);
  clock.pass(130);
  expect(run).toHaveBeenCalledTimes(2);

  show(false);
  clock.pass(20);
  show(true);
  // Now at 179: the runs came at 60 and 120, so the next is due at 180.
  clock.pass(29);
  expect(run, 'a short absence changes nothing').toHaveBeenCalledTimes(2);
  clock.pass(1);
  expect(run).toHaveBeenCalledTimes(3);

  show(false);
  clock.pass(600);
  expect(run).toHaveBeenCalledTimes(3);
  // At 780, the run due at 240 is overdue and waits 0 ms. The next period starts there and ends at
  // 840.
  show(true);
  clock.pass(59);
  expect(run).toHaveBeenCalledTimes(4);
  clock.pass(1);
  expect(run).toHaveBeenCalledTimes(5);

  stop();
  show(false);
  show(true);
  clock.pass(600);
  expect(run).toHaveBeenCalledTimes(5);
});
