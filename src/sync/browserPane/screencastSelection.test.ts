/*
 * Checks which tab is chosen for the live picture and with which rights, from who drives it and
 * whether the native pane can present it.
 */
import { expect, test } from 'vitest';
import { projectPaneTab } from './paneTabs';
import { hostTab, tabRow } from './paneTabs.fixture';
import { selectMainWebviewScreencastTab as select } from './screencastSelection';

/**
 * The blank profile id is trimmed to nothing, so the selection falls back to 'default'.
 */
const webTab = (driver: string, presentable: string) =>
  projectPaneTab(
    hostTab('a', 0, { kind: { type: 'web', profileId: ' ', driver, presentable, targetId: 'page' } }),
  );

test('shows what an agent works in, and what the native pane cannot draw', () => {
  const page = { tabId: 'a', targetId: 'page', profileId: 'default' };
  expect(select([webTab('agent', 'osr')], 'a')).toEqual({ ...page, readOnly: true, viewportOwned: false });
  expect(select([webTab('user', 'unknown')], 'a')).toEqual({ ...page, readOnly: false, viewportOwned: true });
  expect(select([webTab('user', 'osr')], 'a')).toBeNull();
  // An agent's tab without a target yields null, too.
  expect(select([tabRow('a', 0, { targetId: undefined, driver: 'agent' })], 'a')).toBeNull();
  expect(select([], undefined)).toBeNull();
});
