/*
 * Hands two terminal links to the running app and prints the screen's text after each one and
 * after going back. The spy is in place before `startApp` runs, so listeners that are added from
 * then on are recorded and can be called directly.
 */
import { expect, jest, test } from '@jest/globals';
import { act, screen } from '@testing-library/react-native/pure';
import { Linking } from 'react-native';
import { find, see, signIn, startApp, textOnScreen } from './support/phone';

const listeners: ((event: { url: string }) => void)[] = [];
const old = Linking.addEventListener.bind(Linking);
// Calls the real method too, which was bound before the spy replaced it, so callers still get a
// real subscription.
jest.spyOn(Linking, 'addEventListener').mockImplementation(((type: 'url', listener: (event: { url: string }) => void) => {
  listeners.push(listener);
  return old(type, listener);
}) as never);

test('links', async () => {
  await startApp();
  await signIn();
  const open = (url: string) => act(async () => { for (const hear of listeners) hear({ url }); });
  await open('pellu://terminal?AAAAAAAAAAAAAAAAbbbb');
  await find('screen-terminal');
  process.stdout.write(`${listeners.length}\n1 ${JSON.stringify(textOnScreen())}\n`);
  await open('pellu://terminal?ZZZZZZZZZZZZZZZZbbbb');
  // The first link's screen already has the id `screen-terminal`, so searching for it would
  // succeed at once. A fixed pause gives the second link time to take effect.
  await new Promise((r) => setTimeout(r, 1500));
  process.stdout.write(`2 ${JSON.stringify(textOnScreen())} ${screen.getAllByTestId('screen-terminal').length}\n`);
  const { router } = require('expo-router');
  await act(async () => router.back());
  await new Promise((r) => setTimeout(r, 1500));
  process.stdout.write(`3 ${JSON.stringify(textOnScreen())}\n`);
  expect(1).toBe(1);
});
