/** Android's back button closes what lies over the page, and leads nowhere else. */
import { beforeAll, expect, test } from '@jest/globals';
import { act, screen } from '@testing-library/react-native/pure';
import { DeviceEventEmitter, Platform } from 'react-native';
import { find, longPress, press, signIn, startApp, until } from './support/phone';

/**
 * The event by which Android tells React Native's `BackHandler` of the button. `act` lets the
 * resulting renders finish before the test goes on.
 */
const goBack = () => act(() => void DeviceEventEmitter.emit('hardwareBackPress'));

beforeAll(async () => {
  await startApp();
  await signIn();
});

// On iOS the cases are still listed, but as skipped.
(Platform.OS === 'android' ? test.each : test.skip.each)([
  ['the drawer', () => press('open-drawer'), 'close-drawer'],
  ['the menu for attachments', () => press('composer-plus-button'), 'composer-plus-menu-item-image'],
  ['the menu of a message', () => longPress('agent-bubble'), 'selection-menu'],
])('Back closes %s', async (_, open, shown) => {
  await open();
  await find(shown);
  goBack();
  await until('the end of it', () => screen.queryAllByTestId(shown).length === 0);
  // The chat must still be there, and once only. The next case also needs it, since the cases
  // share one running app.
  expect(screen.queryAllByTestId('chat-composer')).toHaveLength(1);
});
