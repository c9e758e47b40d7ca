/** A phone starts a closed app for a typed reply, and stops it again soon. */
import { expect, jest, test } from '@jest/globals';
import { Platform } from 'react-native';
import { listenForReplies } from '@/companion/wobbaReplySender';

const mockTasks = new Map<string, () => Promise<void>>();
const mockRegistered: string[] = [];
let mockAnswer: ((response: Response) => void) | undefined;

jest.mock('expo-task-manager', () => ({
  defineTask: (name: string, run: () => Promise<void>) => mockTasks.set(name, run),
}));
jest.mock('expo-notifications', () => ({
  addNotificationResponseReceivedListener: () => ({ remove: () => {} }),
  getLastNotificationResponse: () => ({
    actionIdentifier: 'reply',
    userText: 'Yes',
    notification: {
      date: 1,
      request: {
        identifier: 'n1',
        content: { data: { type: 'wobba-reply', wobbaId: 'ada', sessionId: 's' } },
      },
    },
  }),
  registerTaskAsync: async (name: string) => void mockRegistered.push(name),
}));
jest.mock('@/sync/server/serverConfig', () => ({ getServerUrl: () => 'https://one.example' }));
jest.mock('@/sync/api/authedFetch', () => ({
  authedFetch: () =>
    new Promise((resolve) => {
      mockAnswer = resolve;
    }),
}));

const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

test('the reply is sent at once, and the app stays until the server has it', async () => {
  listenForReplies();
  await settle();
  expect(mockAnswer).toBeDefined();
  // On iPhones, the patched library asks for the time.
  if (Platform.OS === 'ios') return;
  // Android starts the app only for a task, and may stop it with the task.
  expect(mockRegistered).toEqual([...mockTasks.keys()]);
  const run = [...mockTasks.values()][0];
  const onEnd = jest.fn();
  const running = run?.().then(onEnd);
  await settle();
  expect(onEnd).not.toHaveBeenCalled();
  mockAnswer?.(new Response(null, { status: 200 }));
  await running;
  expect(onEnd).toHaveBeenCalled();
});
