// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { PageHeadingSync } from './PageHeadingSync';

/**
 * Changing this path and drawing again is the navigation.
 */
const place = vi.hoisted(() => ({ path: '/' }));
vi.mock('expo-router', () => ({ usePathname: () => place.path, useGlobalSearchParams: () => ({}) }));

const byId = (id: string) => document.getElementById(id) ?? expect.fail(`no ${id}`);

beforeEach(() => {
  vi.useFakeTimers();
  document.body.innerHTML = `
    <div id="sidebar" style="overflow-y: auto"></div>
    <main><h1 id="heading">Language</h1><div id="list" style="overflow-y: auto"></div></main>`;
  // There is no layout here, so heights are set by hand. A height of 900 exceeds the client height
  // of 0, which makes the element scroll, while 0 doesn't. The sidebar scrolls in both cases, but
  // lies outside `main` and must not get the focus.
  Object.defineProperty(byId('sidebar'), 'scrollHeight', { value: 900 });
  byId('heading').checkVisibility = () => true;
});
afterEach(() => {
  document.body.replaceChildren();
  vi.useRealTimers();
});

test.each([
  ['scrolls', 900, 'list'],
  ['is short, beside a sidebar that scrolls', 0, 'heading'],
])(
  'after PageDown on the heading of a page that %s, the focus is on the right part',
  (_, height, focused) => {
    Object.defineProperty(byId('list'), 'scrollHeight', { value: height });
    const hook = drawHook(PageHeadingSync);
    // The first draw counts as the start, which leaves the focus alone, so only a changed path
    // moves it. The path carries over between the cases: the second goes from '/settings' to
    // '/settingssettings', which is just as much a change.
    place.path += 'settings';
    hook.draw(PageHeadingSync);
    // Enough for the looks at 0 and 100 ms. No timer has run before, so the heading isn't known
    // yet and gets the focus at once.
    act(() => vi.advanceTimersByTime(100));
    expect(document.activeElement?.id).toBe('heading');
    byId('heading').dispatchEvent(new KeyboardEvent('keydown', { key: 'PageDown' }));
    expect(document.activeElement?.id).toBe(focused);
  },
);
