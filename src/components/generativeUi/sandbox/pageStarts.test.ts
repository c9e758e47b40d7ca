// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { frozeTheApp, noteStart } from './pageStarts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a start counts as deadly until the app is seen alive after it', () => {
  const signsOfLife: [string, (leave: () => void) => void][] = [
    ['time passes', () => vi.advanceTimersByTime(3000)],
    ['the window closes', () => window.dispatchEvent(new Event('pagehide'))],
    ['the page goes away', (leave) => leave()],
  ];
  for (const [page, happen] of signsOfLife) {
    const leave = noteStart(page);
    expect(frozeTheApp(page), page).toBe(true);
    happen(leave);
    expect(frozeTheApp(page), page).toBe(false);
  }
});
