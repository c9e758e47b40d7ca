/*
 * Checks the pure reducers that merge a host's report into a pane, add or withdraw a requested
 * tab, and choose the neighbour of a closed one. Each test builds a pane from fixture rows, passes
 * the time in as a number, and compares the pane that comes back, so no clock or store is
 * involved. The last tests cover the projection of host tabs into rows and the reading of a
 * presentation, on which the reducers rely.
 */
import { expect, test } from 'vitest';
import { defaultSessionPaneState, type SessionPaneState } from './paneStore';
import {
  adjacentPaneTabAfterClose,
  reducePaneTabsOptimisticFailure,
  reducePaneTabsOptimisticOpen,
  reducePaneTabsSnapshot,
} from './paneTabReducers';
import { normalizePanePresentation, type PaneTabRow, projectPaneTab } from './paneTabs';
import { hostTab, tabRow } from './paneTabs.fixture';

const pane = (tabs: PaneTabRow[], changes: Partial<SessionPaneState> = {}): SessionPaneState => ({
  ...defaultSessionPaneState(),
  tabs,
  ...changes,
});
const places = ({ tabs }: { tabs: readonly PaneTabRow[] }) => tabs.map(({ tabId, order }) => [tabId, order]);

/**
 * Clears the targetId that the fixture gives each row, so that a requested tab matches a confirmed
 * one only by an id that the test sets.
 */
const requestedTab = (id: string, pendingSince: number, changes: Partial<PaneTabRow> = {}) =>
  tabRow(id, 0, { pending: true, pendingSince, targetId: undefined, ...changes });

// At 10,000 ms "young" has waited 9,999 ms and stays, while "old" has waited the full 10,000 and
// goes. The next three are each replaced by a confirmed row, through tabId, targetId and requestId
// in turn. The two left are numbered on from the highest confirmed order, 7, and so get 8 and 9.
test('a requested tab stays behind the confirmed ones until the host knows it or 10 s are over', () => {
  const before = pane([
    requestedTab('young', 1),
    requestedTab('old', 0),
    requestedTab('known', 5000),
    requestedTab('other-id', 5000, { targetId: 'target-b' }),
    requestedTab('by-request', 5000, { requestId: 'r' }),
    requestedTab('youngest', 9000),
  ]);
  const tabs = [tabRow('known', 3), tabRow('b', 4), tabRow('c', 7, { requestId: 'r' })];
  expect(places(reducePaneTabsSnapshot(before, { tabs }, 10_000))).toEqual([
    ['known', 3],
    ['b', 4],
    ['c', 7],
    ['young', 8],
    ['youngest', 9],
  ]);
});

// The host's choice counts only if it is among the confirmed rows. In the second case it is not,
// so the previous active tab is looked up among the pending ones. In the third neither is found,
// and the first confirmed row is taken.
test.each([
  ['the one that the host names', 'b', 'new', 'b'],
  ['the new one, which the host does not know yet', 'new', 'new', 'new'],
  ['the first, when the host names none', undefined, 'gone', 'a'],
])('the active tab is %s', (_case, activeTabId, previous, active) => {
  const before = pane([requestedTab('new', 0)], { activeTabId: previous });
  const after = reducePaneTabsSnapshot(before, { tabs: [tabRow('a'), tabRow('b', 1)], activeTabId }, 0);
  expect(after.activeTabId).toBe(active);
});

test('what a report leaves out stays as it was, but for tabs that closed or failed', () => {
  const failure = { tabId: 'x', reason: 'crashed' };
  const known = pane([], {
    open: true,
    width: 700,
    closedTabIds: ['x'],
    failed: [failure],
    suspended: [{ tabId: 's' }],
    presentation: { mode: 'fullscreen', tabId: 'a' },
  });
  // Closed and failed tabs are replaced by each report, even one without them. The active tab goes
  // because neither list has a row left.
  const changed = { closedTabIds: [], failed: [], activeTabId: undefined };
  expect(reducePaneTabsSnapshot(known, {}, 0)).toEqual({ ...known, ...changed });
  // The two reasons that pass with the browser are filtered out, and only the crash remains. An
  // empty suspended list is still a list, so it replaces the known one.
  const failed = [{ tabId: 'y', reason: 'engine-exited' }, { tabId: 'z', reason: 'reclaimed' }, failure];
  expect(reducePaneTabsSnapshot(known, { failed, suspended: [] }, 0)).toMatchObject({
    failed: [failure],
    suspended: [],
  });
});

test('a new tab shows at once, and goes again when the host refuses it', () => {
  const before = pane([tabRow('a', 0), tabRow('b', 5)], { activeTabId: 'b' });
  // The new order is one above the highest, 5, and not the number of rows, which would give 2.
  const opened = reducePaneTabsOptimisticOpen(before, tabRow('new'), 1);
  expect(opened.tabs[2]).toMatchObject({ tabId: 'new', order: 6, pending: true, pendingSince: 1 });
  expect(opened.activeTabId).toBe('new');

  const failure = { tabId: 'new', reason: 'no room' };
  const refused = reducePaneTabsOptimisticFailure(opened, 'new', failure);
  // Removal numbers the rows anew, so "b" moves from 5 to 1. The selection goes to the first
  // confirmed tab and not back to "b", since the pane doesn't keep which tab was active before.
  expect([places(refused), refused.activeTabId, refused.failed]).toEqual([
    [
      ['a', 0],
      ['b', 1],
    ],
    'a',
    [failure],
  ]);
});

test.each([
  ['b', 'c'],
  ['c', 'b'],
  ['a', 'b'],
  ['unknown', 'a'],
])('when %s closes, %s takes its place', (closed, next) => {
  // Listed out of order on purpose: neighbours follow from the order field, here a, b, c, and not
  // from the place in the array. An id that isn't found falls back to the first tab.
  const rows = [tabRow('c', 2), tabRow('a', 0), tabRow('b', 1)];
  expect(adjacentPaneTabAfterClose(rows, closed)?.tabId).toBe(next);
  expect(adjacentPaneTabAfterClose([tabRow(closed)], closed)).toBeUndefined();
});

test('a tab of the host becomes a row: an agent that an older host lets us watch drives it', () => {
  const kind = {
    type: 'web',
    profileId: 'p',
    driver: 'spectate',
    presentable: 'osr',
    targetId: 't',
  } as const;
  expect(projectPaneTab(hostTab('a', 1, { kind, url: ' https://a.example ' }))).toEqual({
    tabId: 'a',
    kind,
    state: { type: 'live' },
    targetId: 't',
    driver: 'agent',
    url: 'https://a.example',
    order: 1,
  });
  const app = { type: 'app', page: { url: '/pane/session/x', pageKind: 'thread' } } as const;
  const row = projectPaneTab(hostTab('b', 0, { kind: app, url: undefined }));
  expect([row.url, 'targetId' in row, 'driver' in row]).toEqual(['/pane/session/x', false, false]);
});

test.each([
  [
    { mode: 'fullscreen', tabId: 'a' },
    { mode: 'fullscreen', tabId: 'a' },
  ],
  [{ mode: 'fullscreen' }, { mode: 'docked' }],
  [{}, { mode: 'docked' }],
  ['fullscreen', undefined],
])('the presentation %j counts as %j', (value, presentation) => {
  expect(normalizePanePresentation(value)).toEqual(presentation);
});
