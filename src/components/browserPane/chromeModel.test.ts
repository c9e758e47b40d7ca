/*
 * Checks the rules behind the pane's tab strip, its notice about ended tabs, full screen and the
 * suggestion list. The functions take plain values and return plain values, so nothing is
 * rendered.
 */
import { expect, it, test } from 'vitest';
import type { PaneTabRow } from '@/sync/browserPane/paneTabs';
import {
  nextSuggestion,
  paneEndedBanner,
  paneEndedLabel,
  paneFullscreenViewAvailable,
  paneTabAffordances,
  paneTabWidth,
} from './chromeModel';

const PANE_WIDTH = 1000;

// The room for tabs is 1000 - 2 * 6 - 0 - 34 = 954. With 14 tabs, floor(954 / 14) - 4 = 64, just
// enough for a title; 15 give 59, enough for the close button alone; 20 give 43, too narrow for
// both. 30 would give 27, which is raised to the minimum of 40.
test.each([
  { tabs: 0, width: 190, showTitle: true, showClose: true },
  { tabs: 2, width: 190, showTitle: true, showClose: true },
  { tabs: 14, width: 64, showTitle: true, showClose: true },
  { tabs: 15, width: 59, showTitle: false, showClose: true },
  { tabs: 20, width: 43, showTitle: false, showClose: false },
  { tabs: 30, width: 40, showTitle: false, showClose: false },
])('with $tabs tabs each is $width wide', ({ tabs, width, ...shown }) => {
  const tabWidth = paneTabWidth(PANE_WIDTH, 0, tabs);
  expect(tabWidth).toBe(width);
  expect(paneTabAffordances({ active: false, tabWidth })).toMatchObject(shown);
  expect(paneTabAffordances({ active: true, tabWidth }).showClose).toBe(true);
});

it('shows the last real failure, and suspended tabs only when there are no others', () => {
  // Tab c has no address, so it is neither counted nor chosen: b is the last of two.
  const suspended = [
    { tabId: 'a', url: 'https://a.example' },
    { tabId: 'b', url: 'https://b.example:81/x', title: ' ' },
    { tabId: 'c' },
  ];
  const passing = [{ tabId: 'd', reason: 'reclaimed' }];
  const banner = (failed: { tabId: string; reason: string }[], confirmedTabCount: number) =>
    paneEndedBanner({ failed, suspended, confirmedTabCount });
  expect(banner(passing, 1)).toBeNull();
  expect(banner(passing, 0)).toMatchObject({ kind: 'suspended', tabId: 'b', count: 2 });
  expect(banner([{ tabId: 'e', reason: 'no network' }, ...passing], 0)).toMatchObject({
    kind: 'failed',
    tabId: 'e',
  });
  // A blank title counts as none, and the host keeps its port. Text that isn't an address is shown
  // as it is.
  expect(paneEndedLabel(suspended[1]?.url, ' ')).toBe('b.example:81');
  expect(paneEndedLabel('no address', undefined)).toBe('no address');
});

it("offers full screen for web pages that don't have it yet", () => {
  const kind = { type: 'web', profileId: 'default', presentable: 'osr' } as const;
  const tab: PaneTabRow = {
    tabId: 'a',
    targetId: 't',
    kind,
    state: { type: 'live' },
    url: 'https://a.example',
    order: 0,
  };
  // Another tab in full screen doesn't stop this one from taking its place.
  expect(paneFullscreenViewAvailable(tab, { mode: 'fullscreen', tabId: 'b' })).toBe(true);
  expect(paneFullscreenViewAvailable(tab, { mode: 'fullscreen', tabId: 'a' })).toBe(false);
  expect(paneFullscreenViewAvailable({ ...tab, pending: true }, undefined)).toBe(false);
  expect(paneFullscreenViewAvailable({ ...tab, targetId: undefined }, undefined)).toBe(false);
});

test('the arrow keys cycle through the suggestions', () => {
  expect([-1, 0, 2].map((selected) => nextSuggestion('ArrowDown', selected, 3))).toEqual([0, 1, 0]);
  // From -1, where nothing is selected, and from 0, the up arrow wraps to the last index, 2.
  expect([-1, 0, 2].map((selected) => nextSuggestion('ArrowUp', selected, 3))).toEqual([2, 2, 1]);
});
