// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** The module as a newly opened window has it. */
const openWindow = () => {
  vi.resetModules();
  return import('./pageStarts');
};

test('a page that froze the window does not start by itself in the next one', async () => {
  const lives: [page: string, happen: (leave: () => void) => void, froze: boolean][] = [
    ['frozen', () => {}, true],
    ['alive after a while', () => vi.advanceTimersByTime(3000), false],
    ['window closed', () => window.dispatchEvent(new Event('pagehide')), false],
    ['page gone', (leave) => leave(), false],
  ];
  for (const [page, happen, froze] of lives) {
    const { frozeTheApp, noteStart } = await openWindow();
    const leave = noteStart(page);
    expect(frozeTheApp(page), page).toBe(false);
    happen(leave);
    expect((await openWindow()).frozeTheApp(page), page).toBe(froze);
  }
});
