/*
 * Checks how a host's report and the known state of a pane merge into the pane's next state. The
 * tests hand plain objects and a fixed time to `reducePaneTabsSnapshot`, so the expiry of
 * requested tabs doesn't depend on a clock. Small helpers build the state before the report, and
 * the assertions look at the order of the tabs, the active tab and the fields that a report may
 * omit.
 */
import { expect, test } from 'vitest';
import { defaultSessionPaneState, type SessionPaneState } from './paneStore';
import { reducePaneTabsSnapshot } from './paneSync';
import type { PaneTabRow } from './paneTabs';
import { tabRow } from './paneTabs.fixture';

const pane = (tabs: PaneTabRow[], changes: Partial<SessionPaneState> = {}): SessionPaneState => ({
  ...defaultSessionPaneState(),
  tabs,
  ...changes,
});
const places = ({ tabs }: { tabs: readonly PaneTabRow[] }) => tabs.map(({ tabId, order }) => [tabId, order]);

/**
 * The order 0 is a placeholder, since the reducer numbers pending rows anew. Without a `targetId`
 * a row can match by its tab or request id alone, unless `changes` adds one.
 */
const requestedTab = (id: string, pendingSince: number, changes: Partial<PaneTabRow> = {}) =>
  tabRow(id, 0, { pending: true, pendingSince, targetId: undefined, ...changes });

test('a requested tab stays behind the confirmed ones until the host knows it or 10 s are over', () => {
  // At 10,000, "young" has waited 9,999 ms and stays, while "old" has reached 10,000 ms and goes.
  // "known", "other-id" and "by-request" each match a confirmed row through a different id. The
  // highest confirmed order is 7, so the two survivors get 8 and 9.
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

test.each([
  ['the one that the host names', 'b', 'new', 'b'],
  ['the new one, which the host does not know yet', 'new', 'new', 'new'],
  ['the first, when the host names none', undefined, 'gone', 'a'],
])('the active tab is %s', (_case, activeTabId, previous, active) => {
  // Request and report both happen at 0, so "new" can't expire here and the choice depends on the
  // ids alone.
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
  // These fields don't fall back to the known state: missing lists become empty, and without tabs
  // there is none to be active.
  const changed = { closedTabIds: [], failed: [], activeTabId: undefined };
  expect(reducePaneTabsSnapshot(known, {}, 0)).toEqual({ ...known, ...changed });
  // Engine exits and reclaimed tabs are filtered out of the failures; the crash remains.
  const failed = [{ tabId: 'y', reason: 'engine-exited' }, { tabId: 'z', reason: 'reclaimed' }, failure];
  expect(reducePaneTabsSnapshot(known, { failed, suspended: [] }, 0)).toMatchObject({
    failed: [failure],
    suspended: [],
  });
});
