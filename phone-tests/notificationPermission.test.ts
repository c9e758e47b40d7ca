import { expect, jest, test } from '@jest/globals';
import { requestPermissionsAsync } from 'expo-notifications';
import { Platform } from 'react-native';
import { askForNotifications } from '@/platform/notifications';
import { readPushToken } from '@/platform/pushToken';

/** Before the first question, Android 13 says the same as after the first refusal. */
let mockStatus = Platform.OS === 'android' ? 'denied' : 'undetermined';
jest.mock('expo-notifications', () => ({
  getPermissionsAsync: async () => ({ status: mockStatus, canAskAgain: true }),
  requestPermissionsAsync: jest.fn(async () => {
    mockStatus = 'denied';
    return { status: mockStatus };
  }),
}));

test('a user is asked for notifications once', async () => {
  expect(await Promise.all([askForNotifications(), readPushToken()])).toEqual(['denied', null]);
  expect(await readPushToken()).toBeNull();
  expect(requestPermissionsAsync).toHaveBeenCalledTimes(1);
});
