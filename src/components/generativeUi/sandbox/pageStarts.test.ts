// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Loads the module as a new window does. */
const openWindow = () => {
  vi.resetModules();
  return import('./pageStarts');
};
const becomeVisible = (state: DocumentVisibilityState) => {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(state);
  document.dispatchEvent(new Event('visibilitychange'));
};

test("a page that froze or flooded the window doesn't start by itself in the next one", async () => {
  type Starts = Awaited<ReturnType<typeof openWindow>>;
  const lives: [page: string, froze: boolean, happen: (leave: () => void, starts: Starts) => void][] = [
    ['frozen', true, () => {}],
    ['frozen late', true, () => vi.advanceTimersByTime(60_000)],
    ['window closed', false, () => window.dispatchEvent(new Event('pagehide'))],
    ['window in the background', false, () => becomeVisible('hidden')],
    ['page gone', false, (leave) => leave()],
    [
      'gone in one of two places',
      true,
      (leave, { noteStart }) => {
        noteStart('gone in one of two places');
        leave();
      },
    ],
    [
      'taken down',
      true,
      (leave, { noteFreeze }) => {
        noteFreeze('taken down');
        leave();
      },
    ],
  ];
  for (const [page, froze, happen] of lives) {
    becomeVisible('visible');
    const starts = await openWindow();
    const leave = starts.noteStart(page);
    expect(starts.frozeTheApp(page), page).toBe(false);
    happen(leave, starts);
    // No timers run in a frozen window.
    vi.setSystemTime(Date.now() + 10_000);
    expect((await openWindow()).frozeTheApp(page), page).toBe(froze);
  }
});

test('a page that is running in one window starts in another too', async () => {
  becomeVisible('visible');
  (await openWindow()).noteStart('page');
  vi.advanceTimersByTime(60_000);
  expect((await openWindow()).frozeTheApp('page')).toBe(false);
});
