/** What the phone does for each of its tools: reads the arguments, calls the phone, and words the result for the agent. */
import type { NewAlarm } from '@/platform/deviceSystemModule';
import type { DeviceCapability } from './capabilities';
import type { DeviceApis } from './nativeDeviceApis';
import {
  inOrder,
  isoTime,
  listSize,
  rangeArguments,
  requiredText,
  type ToolArguments,
  textArgument,
  timeArgument,
} from './toolArguments';

const MAX_TITLE_CHARS = 500;
const MAX_NEW_NOTES_CHARS = 2000;
const MAX_SHOWN_NOTES_CHARS = 500;
const MAX_REMINDER_ID_CHARS = 200;
const MAX_ID_CHARS = 100;
const MAX_QUERY_CHARS = 100;
const MAX_CHARACTERISTIC_CHARS = 60;
const MAX_LABEL_CHARS = 80;

const DEFAULT_EVENT_MS = 3_600_000;
const DEFAULT_CONTACTS = 20;
const MAX_CONTACTS = 50;
const MAX_CONTACT_LINES = 5;
const MAX_ALARMS = 50;
const MAX_ACCESSORIES = 100;
const MAX_HEALTH_RANGE_MS = 31 * 24 * 3_600_000;
const MAX_TIMER_SECONDS = 86_400;
/** A precision of about a metre. */
const COORDINATE_DECIMALS = 5;

type Operation = (args: ToolArguments, apis: DeviceApis) => Promise<unknown>;

const OPERATIONS = new Map<string, Operation>([
  [
    'calendar:list_events',
    async (args, apis) => {
      const { start, end } = rangeArguments(args);
      const events = [...(await apis.listEvents(start, end))];
      events.sort((one, other) => startOf(one) - startOf(other));
      const { rows, ...counts } = firstOf(events, listSize(args.limit));
      return {
        ...counts,
        events: rows.map((event) => ({
          id: event.id,
          title: event.title,
          start: isoTime(event.startDate),
          end: isoTime(event.endDate),
          allDay: event.allDay,
          location: event.location || null,
          notes: shownNotes(event.notes),
        })),
      };
    },
  ],
  [
    'calendar:create_event',
    async (args, apis) => {
      const title = requiredText(args.title, MAX_TITLE_CHARS, 'title is required');
      const begin = timeArgument(args, 'start');
      const { start, end } = inOrder(
        begin,
        isAbsent(args.end) ? new Date(begin.getTime() + DEFAULT_EVENT_MS) : timeArgument(args, 'end'),
      );
      const id = await apis.createEvent({
        title,
        start,
        end,
        allDay: args.allDay === true,
        location: textArgument(args.location),
        notes: textArgument(args.notes, MAX_NEW_NOTES_CHARS),
      });
      return { created: true, id, title, start: isoTime(start), end: isoTime(end) };
    },
  ],
  [
    'reminders:list_reminders',
    async (args, apis) => {
      const reminders = await apis.listReminders(args.includeCompleted === true);
      const { rows, ...counts } = firstOf(reminders, listSize(args.limit));
      return {
        ...counts,
        reminders: rows.map(({ id, title, dueDate, completed, notes }) => ({
          id,
          title,
          due: isoTime(dueDate),
          completed,
          notes: shownNotes(notes),
        })),
      };
    },
  ],
  [
    'reminders:create_reminder',
    async (args, apis) => {
      const title = requiredText(args.title, MAX_TITLE_CHARS, 'title is required');
      const due = isAbsent(args.due) ? null : timeArgument(args, 'due');
      const notes = textArgument(args.notes, MAX_NEW_NOTES_CHARS);
      const id = await apis.createReminder({ title, due, notes });
      return { created: true, id, title, due: isoTime(due) };
    },
  ],
  [
    'reminders:complete_reminder',
    async (args, apis) => {
      const id = requiredText(args.id, MAX_REMINDER_ID_CHARS, 'id is required');
      await apis.completeReminder(id);
      return { completed: true, id };
    },
  ],
  ['contacts:search_contacts', searchContacts],
  [
    'location:current_location',
    async ({ accuracy }, apis) => {
      const fix = await apis.currentLocation(
        accuracy === 'low' || accuracy === 'high' ? accuracy : 'balanced',
      );
      return {
        latitude: Number(fix.latitude.toFixed(COORDINATE_DECIMALS)),
        longitude: Number(fix.longitude.toFixed(COORDINATE_DECIMALS)),
        accuracyMeters: fix.accuracy === null ? null : Math.round(fix.accuracy),
        altitudeMeters: fix.altitude === null ? null : Math.round(fix.altitude),
        time: isoTime(fix.timestamp),
        address: fix.address || null,
        note: 'One-time fix taken now while the app was open; not tracked in the background.',
      };
    },
  ],
  [
    'alarms:list_alarms',
    async (_args, apis) => {
      const alarms = await apis.listAlarms();
      return {
        count: alarms.length,
        alarms: alarms.slice(0, MAX_ALARMS),
        note: 'Only alarms and timers set through Norvo are listed; the Clock app keeps its own private.',
      };
    },
  ],
  [
    'alarms:set_alarm',
    async (args, apis) => ({ created: true, alarm: await apis.setAlarm(readAlarm(args)) }),
  ],
  [
    'alarms:cancel_alarm',
    async (args, apis) => {
      const id = requiredText(args.id, MAX_ID_CHARS, 'id is required');
      return { cancelled: await apis.cancelAlarm(id), id };
    },
  ],
  [
    'home:list_accessories',
    async (_args, apis) => {
      const accessories = (await apis.listHome()).slice(0, MAX_ACCESSORIES);
      return { count: accessories.length, accessories };
    },
  ],
  ['home:set_characteristic', setCharacteristic],
  ['health:read_steps', async (args, apis) => apis.healthSteps(...healthRange(args))],
  ['health:read_sleep', async (args, apis) => apis.healthSleep(...healthRange(args))],
]);

export async function dispatchOp(
  { capability, op, args }: { capability: DeviceCapability; op: string; args: ToolArguments },
  apis: DeviceApis,
): Promise<unknown> {
  const operation = OPERATIONS.get(`${capability}:${op}`);
  if (!operation) throw new Error(`unknown operation ${capability}:${op}`);
  return operation(args, apis);
}

async function searchContacts(args: ToolArguments, apis: DeviceApis): Promise<unknown> {
  const query = requiredText(args.query, MAX_QUERY_CHARS, 'query is required');
  const size = isAbsent(args.limit) ? DEFAULT_CONTACTS : Math.min(listSize(args.limit), MAX_CONTACTS);
  // One more than requested shows whether there are more.
  const found = await apis.searchContacts(query, size + 1);
  const access = await apis.contactsAccess().catch(() => 'all');
  const { rows, ...counts } = firstOf(found, size);
  return {
    access,
    ...(access === 'limited' && {
      note: 'The user shared only SOME contacts with Norvo. A person missing here may still be in their address book; say so instead of claiming they do not exist.',
    }),
    ...counts,
    contacts: rows.map(({ id, name, company, jobTitle, phones, emails }) => ({
      id,
      name,
      company: company || null,
      jobTitle: jobTitle || null,
      phones: phones.slice(0, MAX_CONTACT_LINES),
      emails: emails.slice(0, MAX_CONTACT_LINES),
    })),
  };
}

function readAlarm(args: ToolArguments): NewAlarm {
  const label = textArgument(args.label, MAX_LABEL_CHARS) ?? '';
  const { timerSeconds, hour, minute } = args;
  if (typeof timerSeconds === 'number' && Number.isFinite(timerSeconds)) {
    if (timerSeconds < 1 || timerSeconds > MAX_TIMER_SECONDS) {
      throw new Error(`timerSeconds must be between 1 and ${MAX_TIMER_SECONDS}`);
    }
    return { label, timerSeconds: Math.floor(timerSeconds) };
  }
  if (!isAbsent(args.at)) {
    const fireAtMs = timeArgument(args, 'at').getTime();
    if (fireAtMs <= Date.now()) throw new Error('at is in the past');
    return { label, fireAtMs };
  }
  if (!isWithin(hour, 0, 23)) throw new Error('hour must be 0-23');
  if (!isWithin(minute, 0, 59)) throw new Error('minute must be 0-59');
  const weekdays = Array.isArray(args.weekdays) ? args.weekdays : [];
  return { label, hour, minute, weekdays: [...new Set(weekdays.filter((day) => isWithin(day, 1, 7)))] };
}

async function setCharacteristic(args: ToolArguments, apis: DeviceApis): Promise<unknown> {
  const refusal = 'accessoryId and characteristic are required';
  const accessoryId = requiredText(args.accessoryId, MAX_ID_CHARS, refusal);
  const characteristic = requiredText(args.characteristic, MAX_CHARACTERISTIC_CHARS, refusal);
  const { value } = args;
  if (typeof value !== 'boolean' && typeof value !== 'number' && typeof value !== 'string') {
    throw new Error('value must be a boolean, number or string');
  }
  const accessory = (await apis.listHome()).find(({ id }) => id === accessoryId);
  if (!accessory) throw new Error('unknown accessory');
  if (!accessory.reachable) throw new Error('accessory is not reachable right now');
  if (!accessory.writable.includes(characteristic)) {
    const keys = accessory.writable.join(', ') || 'none';
    throw new Error(`${characteristic} is not writable on this accessory (writable: ${keys})`);
  }
  return apis.setHome({ accessoryId, characteristic, value });
}

function healthRange(args: ToolArguments): [start: Date, end: Date] {
  const { start, end } = rangeArguments(args);
  if (end.getTime() - start.getTime() > MAX_HEALTH_RANGE_MS) {
    throw new Error('range is longer than 31 days');
  }
  return [start, end];
}

/** `truncated` says that there are more. */
function firstOf<Row>(rows: readonly Row[], size: number) {
  return { count: Math.min(rows.length, size), truncated: rows.length > size, rows: rows.slice(0, size) };
}

const startOf = (event: { startDate: string | Date }) => new Date(event.startDate).getTime() || 0;
const shownNotes = (notes: string | null | undefined) => notes?.slice(0, MAX_SHOWN_NOTES_CHARS) || null;
const isAbsent = (value: unknown) => value === undefined || value === null;

function isWithin(value: unknown, least: number, most: number): value is number {
  return typeof value === 'number' && Number.isInteger(value) && value >= least && value <= most;
}
