/** The phone's calendars and reminder lists. Only phones have them. */
import type { DevicePermission } from './devicePermission';

export type CalendarKind = 'event' | 'reminder';

export type DeviceCalendarList = { id: string; allowsModifications: boolean };

type Time = string | Date;

export type DeviceCalendarEvent = {
  id: string;
  title: string;
  startDate: Time;
  endDate: Time;
  allDay: boolean;
  location?: string | null;
  notes?: string | null;
  calendarId?: string;
};

export type NewCalendarEvent = {
  title: string;
  start: Date;
  end: Date;
  allDay: boolean;
  location: string | null;
  notes: string | null;
};

export type DeviceReminder = {
  id?: string;
  title?: string;
  dueDate?: Time | null;
  completed?: boolean;
  notes?: string | null;
};

export type NewReminder = { title: string; due: Date | null; notes: string | null };

export type DeviceCalendar = {
  permission(kind: CalendarKind): Promise<DevicePermission>;
  requestPermission(kind: CalendarKind): Promise<DevicePermission>;
  calendars(kind: CalendarKind): Promise<DeviceCalendarList[]>;
  /** Rejects when there is none. */
  defaultCalendar(): Promise<DeviceCalendarList>;
  events(calendarIds: readonly string[], start: Date, end: Date): Promise<DeviceCalendarEvent[]>;
  /** Resolves to the new event's id. */
  createEvent(calendarId: string, event: NewCalendarEvent): Promise<string>;
  /** All reminders, whenever they are due and whether or not they are completed. */
  reminders(calendarIds: readonly string[]): Promise<DeviceReminder[]>;
  createReminder(calendarId: string, reminder: NewReminder): Promise<string>;
  completeReminder(id: string, completedAt: Date): Promise<void>;
};

export async function loadDeviceCalendar(): Promise<DeviceCalendar | null> {
  return null;
}
