/** A tablet in landscape shows its sidebar beside the screens. */
import { beforeAll, expect, test } from '@jest/globals';
import { act, screen, within } from '@testing-library/react-native/pure';
import { Dimensions, Platform } from 'react-native';
import { find, press, see, signIn, startApp, visit } from './support/phone';

const TABLET = { width: 1366, height: 1024, scale: 2, fontScale: 1 };

beforeAll(async () => {
  if (Platform.OS === 'ios') Object.defineProperty(Platform, 'isPad', { value: true });
  Dimensions.set({ window: TABLET, screen: TABLET });
  await startApp();
  await signIn();
});

test('the conversation stays usable beside its panel', async () => {
  await visit('/session/long-conversation/details');
  await see('Overview');
  await find('chat-composer');
  // On an iPad such a screen takes all touches from the one below.
  const presentations = screen.UNSAFE_root.findAll(({ type }) => String(type) === 'RNSScreen').map(
    ({ props }) => props.stackPresentation,
  );
  expect(new Set(presentations)).toEqual(new Set(['push']));
});

test('the sidebar leads to machines, personas, pages and the account, and settings open beside it', async () => {
  const sidebar = within(await find('sidebar'));
  await act(async () => {});
  for (const part of ['machine-selector', 'new-wobba', 'open-ideas', 'rail-inbox', 'account-bar']) {
    await find(part);
    expect(sidebar.queryAllByTestId(part)).toHaveLength(1);
  }
  await press('open-settings');
  await find('screen-settings-home');
  expect(screen.queryByTestId('sidebar')).not.toBeNull();
  // A second press must not open a second page.
  await press('open-settings');
  const { router }: typeof import('expo-router') = require('expo-router');
  await act(async () => router.back());
  expect(screen.queryByTestId('screen-settings-home')).toBeNull();
});
