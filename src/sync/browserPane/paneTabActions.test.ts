/*
 * Runs the tab actions against a simulated pane host and compares two results: what the store
 * shows and which commands the host was sent. `withTabs` seeds the store, `shown` condenses a pane
 * to its tab ids, active tab and open flag, and `inputs` drains the recorded commands. Refusals
 * are switched on through the host fixture, which lets a test follow the optimistic change, the
 * error and a later retry. The last tests call pure helpers directly and need no host.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { desktopHost } from './desktopHost.fixture';
import { startPaneHost } from './paneHost.fixture';
import { forgetNativePane } from './paneLifecycle';
import {
  navigateCefPaneIfRequested,
  reducePaneTabsOptimisticFailure,
  reducePaneTabsOptimisticOpen,
  switchCefBrowserPaneTab,
} from './paneNavigation';
import { defaultSessionPaneState, useCefBrowserPaneStore } from './paneStore';
import {
  adjacentPaneTabAfterClose,
  closeCefBrowserPaneTab,
  goBackCefBrowserPane,
  newTabInCefBrowserPane,
  retryFailedCefBrowserPaneTab,
  setCefBrowserPaneTabDriver,
} from './paneTabActions';
import { tabRow } from './paneTabs.fixture';

// Vitest hoists this call above the imports, so the factory loads the fixture itself instead of
// using an imported binding.
vi.mock('@/platform/desktopHost', async () => (await import('./desktopHost.fixture')).desktopHostModule);

let host: ReturnType<typeof startPaneHost>;

// It loads on first use, and a test has no time for that.
beforeAll(() => import('./paneOpening'));

// Delays pass when a test advances the clock, so retries and the late closing of the native pane
// can be observed without waiting. The host and the native pane's state start afresh for each
// test.
beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('window', { innerWidth: 1280 });
  host = startPaneHost();
  forgetNativePane();
});
// Spies such as the one on `machineRPC`, the stubbed `window` and the fake clock would otherwise
// reach into the next test.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const APP_TAB = { type: 'app', page: { url: 'norvo-plugin://clock/main', pageKind: 'plugin' } } as const;

/**
 * Each character of `ids` becomes a tab whose order is its position: "ABC" gives A, B and C with
 * orders 0, 1 and 2. The letter P stands for one of the app's own pages. The map is replaced as a
 * whole, so this conversation is the only one with a pane.
 */
function withTabs(ids: string, { sessionId = 'a', activeTabId = ids[0], open = true } = {}) {
  const tabs = [...ids].map((id, order) => tabRow(id, order, id === 'P' ? { kind: APP_TAB } : {}));
  const pane = { ...defaultSessionPaneState(), tabs, activeTabId, open };
  useCefBrowserPaneStore.setState({ bySessionId: new Map([[sessionId, pane]]), open });
}

function shown(sessionId = 'a') {
  const pane = useCefBrowserPaneStore.getState().bySessionId.get(sessionId);
  return [pane?.tabs.map(({ tabId }) => tabId).join(''), pane?.activeTabId, pane?.open];
}

/** The inputs that the host was sent, as it reads them. */
const inputs = () =>
  desktopHost.take().flatMap(([command, params]) => (command.endsWith('send_input') ? [params] : []));

// With A, B and C open, closing the active B activates C, closing the active C falls back to B,
// and closing C while A is active leaves A alone. Closing the only tab also closes the pane.
test.each([
  ['the active one', 'ABC', 'B', 'B', ['AC', 'C', true]],
  ['the last in the row', 'ABC', 'C', 'C', ['AB', 'B', true]],
  ['another one', 'ABC', 'A', 'C', ['AB', 'A', true]],
  ['the only one', 'A', 'A', 'A', ['', undefined, false]],
])('closing a tab: %s', async (_which, tabs, activeTabId, closed, after) => {
  withTabs(tabs, { activeTabId });
  const closing = closeCefBrowserPaneTab(closed);
  // Checked before the promise is awaited: the store must change at once, not when the host has
  // answered.
  expect(shown()).toEqual(after);
  await closing;
  expect(inputs()).toEqual([{ eventType: 'close_tab', sessionId: 'a', tabId: closed }]);
  // The native pane closes after a delay, so its command shows up only once the clock has moved
  // on. While tabs remain, no such command may follow.
  await vi.advanceTimersByTimeAsync(260);
  expect(host.take()).toEqual(after[2] ? [] : ['close']);
});

// The refused tab doesn't return to the row. B stays active, A is listed as a failure with the
// host's reason, and the caller still gets the error.
test('closing a tab does not open a closed pane, and what could not be closed is listed', async () => {
  withTabs('AB', { open: false });
  host.refuse.set('send_input', new Error('busy'));
  await expect(closeCefBrowserPaneTab('A')).rejects.toThrow('busy');
  expect(shown()).toEqual(['B', 'B', false]);
  expect(useCefBrowserPaneStore.getState().bySessionId.get('a')?.failed).toEqual([
    { tabId: 'A', reason: 'busy' },
  ]);
});

test.each([
  ['https://a.example', { type: 'web', url: 'https://a.example' }],
  ['norvo-plugin://x/y', { type: 'app', page: { url: 'norvo-plugin://x/y', pageKind: 'plugin' } }],
  ['/pane/session/b', { type: 'app', page: { url: '/pane/session/b', pageKind: 'thread' } }],
  [' ', { type: 'app', page: { url: expect.stringMatching(/newtab/), pageKind: 'launcher' } }],
])('a new tab at "%s"', async (url, kind) => {
  // The origin "daemon" leads past the step that opens the pane, which is why the last assertion
  // expects it closed.
  await newTabInCefBrowserPane(url, 'a', { origin: 'daemon' });
  expect(inputs()).toEqual([expect.objectContaining({ eventType: 'open_tab', sessionId: 'a', kind })]);
  expect(shown()[2]).toBe(false);
});

test('a tab that could not be opened gives way to its failure, and can be tried again', async () => {
  withTabs('AB', { activeTabId: 'B' });
  host.refuse.set('send_input', new Error('busy'));
  await expect(newTabInCefBrowserPane('https://x.example')).rejects.toThrow('busy');
  // The optimistic tab has gone again, and the first tab is active rather than B, which was active
  // before.
  expect(shown()).toEqual(['AB', 'A', true]);
  const failed = () => useCefBrowserPaneStore.getState().bySessionId.get('a')?.failed ?? [];
  expect(failed()).toEqual([{ tabId: expect.any(String), reason: 'busy', url: 'https://x.example' }]);

  host.refuse.clear();
  await retryFailedCefBrowserPaneTab('a', failed()[0]?.tabId ?? '');
  // A successful retry clears the failure and adds a row with a fresh UUID of 36 characters, so
  // the failed tab's id isn't used again.
  expect([failed(), shown()[0]]).toEqual([[], expect.stringMatching(/^AB[\da-f-]{36}$/)]);
});

// Commands for "far" go to its machine by RPC and leave the local host untouched. An answer with
// `success: false` has to reject just like a failed call.
test('the tabs of another computer are its own business', async () => {
  const onMachine = vi.spyOn(apiSocket, 'machineRPC').mockResolvedValue({ success: true });
  withTabs('AB', { sessionId: 'far' });
  await switchCefBrowserPaneTab('B', 'far');
  const command = { command: 'switch-tab', sessionId: 'far', tabId: 'B' };
  expect(onMachine).toHaveBeenCalledExactlyOnceWith('far', 'browser-tab-command', command);
  expect(host.take()).toEqual([]);
  onMachine.mockResolvedValue({ success: false });
  await expect(switchCefBrowserPaneTab('A', 'far')).rejects.toThrow('switch-tab failed');

  // Without a desktop host there is no local fallback, so a conversation of unknown machine has
  // nowhere to send its command.
  desktopHost.isThere = false;
  await expect(switchCefBrowserPaneTab('A', 'unknown')).rejects.toThrow(
    'browser pane command has no target machine',
  );
});

test('the app’s own pages have neither a history nor a driver', async () => {
  // P is active at first, so going back must send nothing. After the switch to B, a web tab, the
  // same call names both its tab and its page.
  withTabs('PB');
  await goBackCefBrowserPane();
  await setCefBrowserPaneTabDriver('P', 'user');
  expect(host.take()).toEqual([]);
  await switchCefBrowserPaneTab('B');
  await goBackCefBrowserPane();
  expect(inputs().at(-1)).toEqual({ eventType: 'go_back', sessionId: 'a', tabId: 'B', targetId: 'target-B' });
});

test('a page is loaded unless the pane shows it, also when the pane needs a moment', async () => {
  // A missing trailing slash doesn't count as another page, whereas the fragment in the second
  // call does.
  await navigateCefPaneIfRequested('https://a.example', 'test', 'https://a.example/');
  expect(inputs()).toEqual([]);
  host.refuse.set('send_input', new Error('Connection refused'));
  const loading = navigateCefPaneIfRequested('https://a.example/#b', 'test', 'https://a.example/');
  await vi.advanceTimersByTimeAsync(100);
  host.refuse.clear();
  await vi.advanceTimersByTimeAsync(50);
  await loading;
  expect(inputs()).toHaveLength(4);

  host.refuse.set('send_input', new Error('Connection refused'));
  // The expectation is attached before the clock moves. Otherwise the promise could reject during
  // the advance with no handler in place.
  const failing = expect(navigateCefPaneIfRequested('https://b.example', 'test')).rejects.toThrow('refused');
  await vi.advanceTimersByTimeAsync(500);
  await failing;
});

test('one of the app’s own pages gets a tab, and the same one the next time', async () => {
  withTabs('BP');
  await navigateCefPaneIfRequested(tabRow('P', 0, { kind: APP_TAB }).url, 'test');
  await navigateCefPaneIfRequested('norvo-plugin://clock/main', 'test');
  expect(inputs()).toHaveLength(2);
});

test('a new tab shows at once, and goes again when the host refuses it', () => {
  const tabs = [tabRow('a', 0), tabRow('b', 5)];
  const before = { ...defaultSessionPaneState(), tabs, activeTabId: 'b' };
  const opened = reducePaneTabsOptimisticOpen(before, tabRow('new'), 1);
  // The new row goes behind the highest order, 5, and so gets 6, although there are just two rows.
  expect(opened.tabs[2]).toMatchObject({ tabId: 'new', order: 6, pending: true, pendingSince: 1 });
  expect(opened.activeTabId).toBe('new');

  const failure = { tabId: 'new', reason: 'no room' };
  const refused = reducePaneTabsOptimisticFailure(opened, 'new', failure);
  // Removing the row numbers the others anew: b moves from order 5 to 1.
  expect(refused).toMatchObject({
    tabs: [tabRow('a', 0), tabRow('b', 1)],
    activeTabId: 'a',
    failed: [failure],
  });
});

test.each([
  ['b', 'c'],
  ['c', 'b'],
  ['a', 'b'],
  ['unknown', 'a'],
])('when %s closes, %s takes its place', (closed, next) => {
  // The rows are out of order on purpose, because neighbours are found by `order`: a, b, c. An
  // unknown id yields the first tab, a.
  const rows = [tabRow('c', 2), tabRow('a', 0), tabRow('b', 1)];
  expect(adjacentPaneTabAfterClose(rows, closed)?.tabId).toBe(next);
  expect(adjacentPaneTabAfterClose([tabRow(closed)], closed)).toBeUndefined();
});
