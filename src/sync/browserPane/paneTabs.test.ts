/*
 * Checks how the host's values are read: a tab becomes a row, and a presentation is either
 * completed or left undefined.
 */
import { expect, test } from 'vitest';
import { normalizePanePresentation, projectPaneTab } from './paneTabs';
import { hostTab } from './paneTabs.fixture';

test('a tab of the host becomes a row: an agent that an older host lets us watch drives it', () => {
  const kind = {
    type: 'web',
    profileId: 'p',
    driver: 'spectate',
    presentable: 'osr',
    targetId: 't',
  } as const;
  // The row's driver is translated, while its kind keeps the host's own "spectate".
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
  // Tested with "in", because toEqual treats a key set to undefined like a missing one.
  expect([row.url, 'targetId' in row, 'driver' in row]).toEqual(['/pane/session/x', false, false]);
});

// An object that can't be used counts as docked; a bare string counts as no statement, so a caller
// can keep the known presentation.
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
