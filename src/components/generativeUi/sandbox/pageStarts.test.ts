// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { frozeTheApp, noteFreeze, noteStart } from './pageStarts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("a page that froze the window or was stopped doesn't start by itself again", () => {
  const lives: [page: string, froze: boolean, happen: (leave: () => void) => void][] = [
    ['frozen', true, () => {}],
    ['harmless', false, () => vi.advanceTimersByTime(3000)],
    ['window closed', false, () => window.dispatchEvent(new Event('pagehide'))],
    ['page gone', false, (leave) => leave()],
    [
      'stopped',
      true,
      (leave) => {
        noteFreeze('stopped');
        leave();
      },
    ],
  ];
  for (const [page, froze, happen] of lives) {
    const leave = noteStart(page);
    // The page also starts in another window.
    expect(frozeTheApp(page), page).toBe(false);
    happen(leave);
    // No timers run in a frozen window.
    vi.setSystemTime(Date.now() + 10_000);
    expect(frozeTheApp(page), page).toBe(froze);
  }
});
