/** A phone in memory, whose user has allowed everything. Tests replace what they need otherwise. */
import type { DeviceApis } from './nativeDeviceApis';

/**
 * `changes` is spread last, so a given method replaces the default as a whole. The methods don't
 * call each other: replacing `permission`, for example, leaves `requestPermission` at 'granted'.
 */
export function createPhone(changes: Partial<DeviceApis> = {}): DeviceApis {
  return {
    explainBeforePrompt: async () => true,
    permission: async () => 'granted',
    requestPermission: async () => 'granted',
    listEvents: async () => [],
    createEvent: async () => 'event-1',
    listReminders: async () => [],
    createReminder: async () => 'reminder-1',
    completeReminder: async () => {},
    contactsAccess: async () => 'all',
    searchContacts: async () => [],
    listAlarms: async () => [],
    // Gives back what it was passed, as `setHome` does, so a test can read from the result what
    // reached the phone.
    setAlarm: async (alarm) => alarm,
    cancelAlarm: async () => true,
    listHome: async () => [],
    setHome: async (change) => change,
    healthSteps: async () => ({ days: [] }),
    healthSleep: async () => ({ nights: [] }),
    currentLocation: async () => ({
      latitude: 0,
      longitude: 0,
      accuracy: null,
      altitude: null,
      timestamp: 0,
      address: null,
    }),
    ...changes,
  };
}
