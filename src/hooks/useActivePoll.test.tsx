// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useActivePoll } from './useActivePoll';

const screen = vi.hoisted(() => ({ focused: true }));
vi.mock('expo-router', () => ({ useIsFocused: () => screen.focused }));

let root: ReturnType<typeof createRoot>;

beforeEach(() => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  vi.useFakeTimers();
  root = createRoot(document.createElement('div'));
});
afterEach(() => {
  act(() => root.unmount());
  vi.useRealTimers();
});

function Poll({
  run,
  everyMs = 60,
  enabled = true,
}: {
  run: () => void;
  everyMs?: number;
  enabled?: boolean;
}) {
  useActivePoll(run, everyMs, enabled);
  return null;
}
function draw(focused: boolean, poll: React.ComponentProps<typeof Poll>) {
  screen.focused = focused;
  act(() => root.render(<Poll {...poll} />));
}

test('runs while its screen is in use and catches up once on the return', () => {
  const run = vi.fn();
  draw(true, { run });
  expect(run).not.toHaveBeenCalled();
  vi.advanceTimersByTime(60);
  expect(run).toHaveBeenCalledTimes(1);

  draw(false, { run });
  vi.advanceTimersByTime(600);
  expect(run).toHaveBeenCalledTimes(1);
  draw(true, { run });
  expect(run).toHaveBeenCalledTimes(2);
  vi.advanceTimersByTime(60);
  expect(run).toHaveBeenCalledTimes(3);
});

test('a new callback takes over without a new start, and a new interval starts without a call', () => {
  const [first, second] = [vi.fn(), vi.fn()];
  draw(true, { run: first });
  vi.advanceTimersByTime(40);
  draw(true, { run: second });
  vi.advanceTimersByTime(20);
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1]);
  draw(true, { run: second, everyMs: 100 });
  vi.advanceTimersByTime(99);
  expect(second).toHaveBeenCalledTimes(1);
});

test('no call is due after being switched off, but one is if the screen was left before', () => {
  const run = vi.fn();
  draw(true, { run, enabled: false });
  draw(true, { run });
  draw(true, { run, everyMs: 0 });
  vi.advanceTimersByTime(600);
  expect(run).not.toHaveBeenCalled();
  draw(false, { run });
  draw(false, { run, enabled: false });
  draw(true, { run, enabled: false });
  expect(run).not.toHaveBeenCalled();
  draw(true, { run });
  expect(run).toHaveBeenCalledTimes(1);
});
