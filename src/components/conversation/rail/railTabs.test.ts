import { expect, test } from 'vitest';
import { type HostPaneTab, projectPaneTab } from '@/sync/browserPane/paneTabs';
import { hostTab, tabRow } from '@/sync/browserPane/paneTabs.fixture';
import { browserTabDetail, browserTabTitle, railWebRows } from './railTabs';

const ownPage = (pageKind: string, url: string): Partial<HostPaneTab> => ({
  kind: { type: 'app', page: { url, pageKind } },
  url,
});

test.each<[string, Partial<HostPaneTab>, string, string]>([
  ['its title', { url: 'https://a.org/', title: ' Beans ' }, 'Beans', 'a.org'],
  [
    'a title that only repeats the address',
    { url: 'https://www.a.org/x/?q=1', title: 'https://www.a.org/x/?q=1' },
    'a.org',
    'a.org/x/?q=1',
  ],
  ['no host', { url: 'file:///garden/plan.html' }, 'file:///garden/plan.html', '/garden/plan.html'],
  ['no address at all', { url: 'http://[' }, 'http://[', '['],
  ['an empty tab', { url: 'chrome://newtab' }, 'New Tab', ''],
  [
    'the start page of another window',
    ownPage('launcher', 'http://localhost:1/cef-newtab.html'),
    'New Tab',
    '',
  ],
  ['a conversation', ownPage('thread', 'https://app.example/pane/session/s1?machineId=m'), 'Side chat', ''],
  [
    'a website with the same paths as the app',
    { url: 'https://evil.example/pane/session/s1' },
    'evil.example',
    'evil.example/pane/session/s1',
  ],
  ['a plugin', { url: 'norvo-plugin://garden/page' }, 'Plugin page', ''],
])('a tab has a title that people recognise: %s', (_case, hostFields, title, detail) => {
  const tab = projectPaneTab(hostTab('t', 0, hostFields));
  expect([browserTabTitle(tab), browserTabDetail(tab)]).toEqual([title, detail]);
});

test('the tabs have the order of the pane, without those that the host has not confirmed', () => {
  const tabs = [
    tabRow('b', 2),
    tabRow('opening', 3, { pending: true }),
    tabRow('new', 0, { url: 'about:blank' }),
    tabRow('a', 1),
  ];
  const shown = (wobbaSurface: boolean) => railWebRows(tabs, wobbaSurface).map(({ tabId }) => tabId);
  expect([shown(false), shown(true)]).toEqual([
    ['new', 'a', 'b'],
    ['a', 'b'],
  ]);
});
