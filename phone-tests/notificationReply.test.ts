/** A reply that is typed into a persona's notification reaches its conversation without opening the app. */
import { expect, jest, test } from '@jest/globals';
import { see, signIn, startApp, until } from './support/phone';

const mockListeners = new Set<(response: object) => void>();
const mockCategories = new Map<string, unknown>();

jest.mock('expo-notifications', () => ({
  ...jest.requireActual<object>('expo-notifications'),
  addNotificationResponseReceivedListener: (listener: (response: object) => void) => {
    mockListeners.add(listener);
    return { remove: () => mockListeners.delete(listener) };
  },
  setNotificationCategoryAsync: async (id: string, actions: unknown) => mockCategories.set(id, actions),
}));

test('a notification can be answered', async () => {
  await startApp();
  await signIn();
  const actions = await until('the buttons of the notification', () => mockCategories.get('wobba-reply'));
  expect(actions).toMatchObject([
    {
      identifier: 'reply',
      textInput: { submitButtonTitle: 'Send' },
      options: { opensAppToForeground: false },
    },
    { identifier: 'open', options: { opensAppToForeground: true } },
  ]);

  const data = { type: 'wobba-reply', wobbaId: 'default', sessionId: 'welcome' };
  const response = {
    actionIdentifier: 'reply',
    userText: ' Water the beans ',
    notification: { request: { identifier: 'n1', content: { data } } },
  };
  for (const listener of mockListeners) listener(response);
  await see('Water the beans');
});
