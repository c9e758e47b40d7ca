/*
 * Plays the system's events by hand to code that listens for them. A spy on `AppState` records the
 * registered listeners, and `report` calls those of one event. The clipboard is a plain object
 * that can be made unreadable, and then reads as empty. The records are cleared before each test,
 * so a report reaches only listeners registered since.
 */
import { beforeEach, expect, jest, test } from '@jest/globals';
import { AppState, Platform } from 'react-native';
import { watchAppState } from '@/platform/appState';
import { copyWithAutoClear, secretClipboard } from '@/sync/vault/copyWithAutoClear';

/**
 * Jest moves the mock's factory above the imports and lets it use outer variables only if their
 * names begin with `mock`.
 */
const mockClipboard = { text: '', isReadable: true };
jest.mock('expo-clipboard', () => ({
  setStringAsync: async (text: string) => {
    mockClipboard.text = text;
    return true;
  },
  getStringAsync: async () => (mockClipboard.isReadable ? mockClipboard.text : ''),
}));

const listen = jest.spyOn(AppState, 'addEventListener');
const report = (event: string, state?: string) => {
  for (const [name, listener] of listen.mock.calls) if (name === event) listener(state as never);
};
beforeEach(() => void listen.mockClear());

test('what the system lays over the app for a moment does not count as leaving it', () => {
  const states: boolean[] = [];
  watchAppState((isActive) => states.push(isActive));
  for (const state of ['inactive', 'active', 'inactive', 'background', 'active']) report('change', state);
  // Neither `inactive` is reported, nor the `active` between them. Only `background` gives false,
  // and the `active` after it true.
  expect(states).toEqual([false, true]);
});

test('a copied secret is cleared once the user is back, if the app could not read the clipboard before', async () => {
  // Holds what the code under test wants to run later, so that the test decides when the time is
  // up.
  let endMinute = async () => {};
  const clock = {
    after: (_ms: number, run: () => void) => {
      endMinute = async () => run();
      return () => {};
    },
  };
  await copyWithAutoClear('hunter2', secretClipboard, clock);
  // Timers go on before the window has the focus again.
  mockClipboard.isReadable = false;
  await endMinute();
  // Lets the pending promises settle first. Otherwise the text could be unchanged merely because
  // the clearing hadn't got that far.
  await new Promise(setImmediate);
  expect(mockClipboard.text).toBe('hunter2');
  mockClipboard.isReadable = true;
  if (Platform.OS === 'android') report('focus');
  else report('change', 'active');
  await new Promise(setImmediate);
  expect(mockClipboard.text).toBe(' ');
});
