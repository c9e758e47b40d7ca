/*
 * Runs address bar input through the real store and command code down to a recording desktop host.
 * The tests compare the parameters that arrive there, for a tab that can navigate and for one that
 * must be replaced.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { navigateCefBrowserPane } from './addressCommit';
import { desktopHost } from './desktopHost.fixture';
import { defaultSessionPaneState, useCefBrowserPaneStore } from './paneStore';
import type { PaneTabRow } from './paneTabs';
import { tabRow } from './paneTabs.fixture';

// The factory imports the fixture itself because vitest lifts this call above the file's imports.
vi.mock('@/platform/desktopHost', async () => (await import('./desktopHost.fixture')).desktopHostModule);

const NEW_TAB = { type: 'app', page: { url: '/cef-newtab.html', pageKind: 'launcher' } } as const;

// The host and the store are shared by the tests, so commands or a session left by one would reach
// the next.
beforeEach(() => {
  desktopHost.reset();
  useCefBrowserPaneStore.setState({ activeSessionId: null, open: false, bySessionId: new Map() });
});

function withTab(tab: PaneTabRow) {
  const pane = { ...defaultSessionPaneState(), tabs: [tab], activeTabId: tab.tabId, open: true };
  useCefBrowserPaneStore.setState({ activeSessionId: 's', open: true, bySessionId: new Map([['s', pane]]) });
}
/**
 * Reading empties the record, so each call returns only what was sent since the previous one.
 */
const sent = () => desktopHost.take().map(([, params]) => params);

test('a web page is replaced by the next one in its tab', async () => {
  await expect(navigateCefBrowserPane('beans.example')).rejects.toThrow('requires a visible session');
  withTab(tabRow('a'));
  await navigateCefBrowserPane('beans.example');
  expect(sent()).toEqual([
    { eventType: 'open', sessionId: 's', targetId: 'target-a', url: 'https://beans.example' },
  ]);
  // A web tab without a target can't be navigated, and the call fails instead of opening another
  // tab.
  withTab(tabRow('a', 0, { targetId: undefined }));
  await expect(navigateCefBrowserPane('beans.example')).rejects.toThrow('not ready');
});

// "beans" has no dot and becomes a web search, which is a web page too. The close command must
// come last, after the new tab has been requested.
test('a web page replaces the tab of one of the app’s own pages', async () => {
  withTab(tabRow('a', 0, { kind: NEW_TAB, targetId: undefined }));
  await navigateCefBrowserPane('beans');
  const commands = sent();
  expect(commands).toContainEqual(expect.objectContaining({ eventType: 'open_tab', sessionId: 's' }));
  expect(commands.at(-1)).toEqual({ eventType: 'close_tab', sessionId: 's', tabId: 'a' });
});
