/*
 * Checks what typed text turns into, which suggestions it gets and how visits are stored, all
 * against a stubbed window storage. Each test starts with a full stored history that is parsed
 * only when something first asks for it. Tabs are put straight into the pane store, so suggestions
 * combine that store with the stored visits. The last test covers the change of accounts, when
 * both the memory and the storage must be emptied.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { webSearchOrigin } from '@/config/siteSettings';
import { clearPersistence } from '../settings/persistence';
import { claimRecords, releaseRecords } from '../settings/recordsOwner';
import { normalizeAddressInput } from './addressInput';
import { stubWindowStorage } from './desktopHost.fixture';
import { buildOmniboxSuggestions, recordOmniboxHistory, setOmniboxQueryState } from './omnibox';
import { defaultSessionPaneState, useCefBrowserPaneStore } from './paneStore';
import type { PaneTabRow } from './paneTabs';
import { tabRow } from './paneTabs.fixture';
import { setPaneUserOpened } from './paneUserOpened';

const HISTORY = 'norvo.cefOmniboxHistory.v1';

const SEARCH = `${webSearchOrigin}/search?q=`;

const BEANS = 'https://beans.example/';

/**
 * The stub's own map, so the tests can see what was really written.
 */
let stored: Map<string, string>;

beforeEach(() => {
  // The history is read once, when somebody types for the first time after this.
  clearPersistence();
  // Two sites and page-0 to page-197 make exactly 200, the most that is kept, so the next new
  // address must push one out.
  const visited = [
    BEANS,
    'https://peas.example',
    ...Array.from({ length: 198 }, (_, index) => `page-${index}`),
  ];
  const rows = visited.map((url) => ({ url, at: 1 }));
  // The bare string has no address; reading has to skip it and still keep the 200 rows before it.
  stored = stubWindowStorage({ [HISTORY]: JSON.stringify([...rows, 'unreadable']) });
});
afterEach(() => vi.unstubAllGlobals());

/**
 * Replaces the whole map, so “s” is the only conversation with a pane.
 */
function withTabs(tabs: PaneTabRow[]) {
  const pane = { ...defaultSessionPaneState(), tabs };
  useCefBrowserPaneStore.setState({ bySessionId: new Map([['s', pane]]) });
}

// A blank inside the text makes it a search even when a dot is present, and a host with a port but
// no dot is searched too.
test.each([
  [' Garden.example/Beans ', 'https://Garden.example/Beans'],
  ['HTTPS://garden.example', 'HTTPS://garden.example'],
  ['about:blank', 'about:blank'],
  ['beans & peas', `${SEARCH}beans+%26+peas`],
  ['garden.example beans', `${SEARCH}garden.example+beans`],
  ['localhost:8081', `${SEARCH}localhost%3A8081`],
])('“%s” leads to %s', (text, address) => {
  expect(normalizeAddressInput(text)).toBe(address);
});

test('open tabs come before what was visited, and the typed text last', () => {
  // All three titles match “beans”, but the pending tab and the plugin page must not be suggested.
  withTabs([
    tabRow('a', 0, { title: 'Beans', url: 'https://shop.example/1' }),
    tabRow('b', 1, { title: 'Beans too', pending: true }),
    tabRow('c', 2, { title: 'Beans', url: 'norvo-plugin://beans/main' }),
  ]);
  const urls = (text: string) => buildOmniboxSuggestions(text, 's').map(({ url }) => url);
  expect(urls('BEANS')).toEqual(['https://shop.example/1', 'https://beans.example/', `${SEARCH}BEANS`]);
  // The same page but for its last stroke is another address; the typed one is listed once.
  expect(urls('https://beans.example')).toEqual(['https://beans.example/', 'https://beans.example']);
  // The visit and the typed address come to the same URL, so one entry is left. It has the visit's
  // title, since the first one added wins.
  expect(buildOmniboxSuggestions('peas.example')).toEqual([
    { title: 'https://peas.example', url: 'https://peas.example' },
  ]);
  expect(buildOmniboxSuggestions('beans.example/x')).toEqual([
    { title: 'Go to beans.example/x', url: 'https://beans.example/x' },
  ]);
  expect(urls(' ')).toEqual([]);
});

test('at most six suggestions are shown', () => {
  // Seven tabs match, and the sixth fills the list, so neither the visits nor the typed text gets
  // a place.
  withTabs([...'abcdefg'].map((id, order) => tabRow(id, order)));
  expect(buildOmniboxSuggestions('example', 's').map(({ url }) => url)).toEqual(
    [...'abcdef'].map((id) => `https://${id}.example/`),
  );
});

test('the history keeps each address once, the newest first, and at most 200', () => {
  const history = (): string[] =>
    JSON.parse(stored.get(HISTORY) ?? '').map(({ url }: { url: string }) => url);
  const record = recordOmniboxHistory;
  // Case and closing slashes don't count in the comparison: the old page-7 goes, the new spelling
  // leads, and the total stays 200.
  record('PAGE-7/');
  expect(history().slice(0, 2)).toEqual(['PAGE-7/', BEANS]);
  expect(history()).toHaveLength(200);
  // This would be the 201st address, so page-197 drops off the end and page-196 is last.
  record('new');
  expect([history()[0], history().at(-1), history().length]).toEqual(['new', 'page-196', 200]);
  for (const unwanted of [' ', 'about:config', 'data:text/plain,x']) record(unwanted);
  expect(history()[0]).toBe('new');
});

test('nothing of what one account browsed is left for the next', () => {
  recordOmniboxHistory('how to quit my job');
  setOmniboxQueryState('how to quit', 0);
  setPaneUserOpened('s', true);
  useCefBrowserPaneStore.getState().setSessionOpen('s', true);
  releaseRecords();
  clearPersistence();
  expect([...stored]).toEqual([]);
  // Only the search for the typed text is left; the old visit contains “how to” and would have
  // made a second entry.
  expect(buildOmniboxSuggestions('how to', 's')).toHaveLength(1);
  expect(useCefBrowserPaneStore.getState().bySessionId.size).toBe(0);

  // Until it is loaded anew, the window must not write the old account's records back.
  recordOmniboxHistory('how to quit my job');
  useCefBrowserPaneStore.getState().setSessionOpen('s', true);
  expect([...stored]).toEqual([]);
  claimRecords(null);
});
