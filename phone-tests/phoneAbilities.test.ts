/**
 * An iPhone's calendar, contacts and location, read through the real libraries. Android's build doesn't contain these.
 */
import { beforeAll, expect, jest, test } from '@jest/globals';
import { Platform } from 'react-native';
import { nativeDeviceApis } from '@/sync/inbox/device/nativeDeviceApis';

const isIPhone = Platform.OS === 'ios';
const allowed = async () => ({ status: 'granted', accessPrivileges: 'limited' });

const events: object[] = [];
const reminders = [{ id: 'beans', title: 'Water the beans', completed: false }];
const queries: unknown[] = [];

class CalendarItem {
  constructor(readonly id: string) {}
}

class Calendar extends CalendarItem {
  allowsModifications = true;

  async createEvent(event: object) {
    events.push({ id: 'dentist', ...event });
    return { id: 'dentist' };
  }
  async listReminders(...range: unknown[]) {
    queries.push(range);
    return reminders;
  }
}

class Reminder extends CalendarItem {
  async update(changes: object) {
    Object.assign(reminders.find(({ id }) => id === this.id) ?? {}, changes);
  }
}

const Contact = Object.assign(class {}, {
  async getAllDetails(_fields: string[], range: object) {
    queries.push(range);
    const phones = [{ id: '1', number: '+49 30 1234' }];
    return [{ id: 'a', fullName: 'Anna Kim', company: null, phones, emails: [] }];
  },
});

beforeAll(() => {
  const calendars = [new Calendar('home')];
  const nativeHalves = {
    'expo-calendar/src/ExpoCalendar': {
      ExpoCalendar: Calendar,
      ExpoCalendarEvent: CalendarItem,
      ExpoCalendarAttendee: CalendarItem,
      ExpoCalendarReminder: Reminder,
      getCalendarPermissions: allowed,
      getRemindersPermissions: allowed,
      getCalendars: async () => calendars,
      getCalendarById: async (id: string) => new Calendar(id),
      getDefaultCalendarSync: () => {
        throw new Error('None is chosen');
      },
      getReminderById: async (id: string) => new Reminder(id),
      listEvents: async () => events,
    },
    'expo-contacts/src/ExpoContactsNext': { Contact, ContactNext: Contact, getPermissionsAsync: allowed },
    'expo-location/build/ExpoLocation': {
      getForegroundPermissionsAsync: allowed,
      hasServicesEnabledAsync: async () => true,
      getCurrentPositionAsync: async ({ accuracy }: { accuracy: number }) => ({
        coords: { latitude: 52.5, longitude: 13.4, accuracy, altitude: null },
        timestamp: 5,
      }),
      reverseGeocodeAsync: async () => [{ country: 'Germany', region: 'Berlin', city: 'Berlin' }],
    },
  };
  for (const [file, native] of Object.entries(nativeHalves)) {
    jest.doMock(`../node_modules/${file}`, () => ({ __esModule: true, default: native }));
  }
});

test('each ability has its permission, where there is one', async () => {
  const state = isIPhone ? 'granted' : 'unsupported';
  for (const capability of ['calendar', 'reminders', 'contacts', 'location'] as const) {
    expect([capability, await nativeDeviceApis.permission(capability)]).toEqual([capability, state]);
  }
  expect(await nativeDeviceApis.permission('health')).toBe('unsupported');
});

(isIPhone ? test : test.skip)('reads and writes what the phone holds', async () => {
  const start = new Date('2026-11-03T09:00:00Z');
  const event = { title: 'Dentist', start, end: start, allDay: false, location: null, notes: null };
  expect(await nativeDeviceApis.createEvent(event)).toBe('dentist');
  expect(await nativeDeviceApis.listEvents(start, start)).toMatchObject([
    { id: 'dentist', startDate: start.toISOString() },
  ]);

  await nativeDeviceApis.completeReminder('beans');
  expect(await nativeDeviceApis.listReminders(false)).toEqual([]);
  expect(await nativeDeviceApis.listReminders(true)).toMatchObject([{ id: 'beans', completed: true }]);
  expect(queries.splice(0)).toEqual([
    [null, null, null],
    [null, null, null],
  ]);

  expect(await nativeDeviceApis.contactsAccess()).toBe('limited');
  expect(await nativeDeviceApis.searchContacts('kim', 5)).toEqual([
    { id: 'a', name: 'Anna Kim', company: null, jobTitle: null, phones: ['+49 30 1234'], emails: [] },
  ]);
  expect(queries).toEqual([{ offset: 0, limit: 500, sortOrder: 'givenName' }]);

  const fix = await nativeDeviceApis.currentLocation('high');
  expect(fix).toMatchObject({ latitude: 52.5, accuracy: 4, timestamp: 5, address: 'Germany Berlin' });
});
