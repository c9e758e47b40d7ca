import { Platform } from 'react-native';
import type { DeviceCalendar } from './deviceCalendar';
import { toDevicePermission } from './devicePermission';

export type * from './deviceCalendar';

/**
 * Loads the library on demand, since it needs its native half at once. Only apps for iOS contain that, and only while
 * DEVICE_CONNECTORS_AVAILABLE is true.
 */
export async function loadDeviceCalendar(): Promise<DeviceCalendar | null> {
  if (Platform.OS !== 'ios') return null;
  const library = await import('expo-calendar');
  const lists = (kind: 'event' | 'reminder') =>
    library.getCalendars(kind === 'event' ? library.EntityTypes.EVENT : library.EntityTypes.REMINDER);
  return {
    async permission(kind) {
      const read = kind === 'event' ? library.getCalendarPermissions : library.getRemindersPermissions;
      return toDevicePermission((await read()).status);
    },
    async requestPermission(kind) {
      const ask = kind === 'event' ? library.requestCalendarPermissions : library.requestRemindersPermissions;
      return toDevicePermission((await ask()).status);
    },
    calendars: lists,
    defaultCalendar: async () => library.getDefaultCalendarSync(),
    events: (calendarIds, start, end) => library.listEvents([...calendarIds], start, end),
    async createEvent(calendarId, { title, start, end, allDay, location, notes }) {
      const calendar = await library.ExpoCalendar.get(calendarId);
      const event = await calendar.createEvent({
        title,
        startDate: start,
        endDate: end,
        allDay,
        location,
        notes: notes ?? undefined,
      });
      return event.id;
    },
    async reminders(calendarIds) {
      const wanted = new Set(calendarIds);
      const calendars = (await lists('reminder')).filter(({ id }) => wanted.has(id));
      const reminders = await Promise.all(calendars.map((calendar) => calendar.listReminders()));
      return reminders.flat();
    },
    async createReminder(calendarId, { title, due, notes }) {
      const calendar = await library.ExpoCalendar.get(calendarId);
      const reminder = await calendar.createReminder({
        title,
        dueDate: due ?? undefined,
        notes: notes ?? undefined,
      });
      return reminder.id ?? '';
    },
    async completeReminder(id, completionDate) {
      const reminder = await library.ExpoCalendarReminder.get(id);
      await reminder.update({ completed: true, completionDate });
    },
  };
}
