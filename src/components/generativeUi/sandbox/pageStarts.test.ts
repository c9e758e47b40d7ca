// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** The module as a newly opened window has it. */
const openWindow = () => {
  vi.resetModules();
  return import('./pageStarts');
};
const becomeVisible = (state: DocumentVisibilityState) => {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(state);
  document.dispatchEvent(new Event('visibilitychange'));
};

test('a page that froze the window or flooded it does not start by itself in the next one', async () => {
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
    // No timer runs in a frozen window.
    vi.setSystemTime(Date.now() + 10_000);
    expect((await openWindow()).frozeTheApp(page), page).toBe(froze);
  }
});

test('a page starts in a window beside one in which it runs', async () => {
  becomeVisible('visible');
  (await openWindow()).noteStart('page');
  vi.advanceTimersByTime(60_000);
  expect((await openWindow()).frozeTheApp('page')).toBe(false);
});
