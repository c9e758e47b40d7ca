/*
 * Checks how the phone turns an agent's request into a result or a refusal, with a phone in memory
 * in place of the real one. The tests of single operations go through `run`, which parses a raw
 * request and gives it straight to `dispatchOp`, so permissions play no part and refusals arrive
 * as rejections. The permission tests use `handleDeviceToolRequest` instead, which asks for access
 * first and turns failures into answers. The clock stands at `NOW` during each test, so expected
 * times can be written out.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { DeviceApis } from './nativeDeviceApis';
import { createPhone } from './phone.fixture';
import type { ToolArguments } from './toolArguments';
import { dispatchOp } from './toolOperations';
import { handleDeviceToolRequest, parseDeviceToolRequest } from './toolRequest';

/**
 * Alarms are measured against this instant: one set for exactly `NOW` is refused as past, one a
 * second later is accepted.
 */
const NOW = Date.parse('2026-11-03T08:00:00Z');
const DAY_MS = 86_400_000;

// Only `Date` is faked; real timers and promises go on working, so awaiting needs no manual
// advance of the clock.
beforeEach(() => void vi.useFakeTimers({ now: NOW, toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

/**
 * Takes 'calendar:list_events' apart into capability and op. `apis` replaces only the phone
 * methods that a test cares about.
 */
function run(operation: string, args: ToolArguments, apis: Partial<DeviceApis> = {}) {
  const [capability, op] = operation.split(':');
  const request = parseDeviceToolRequest({ requestId: 'r', deviceId: 'd', capability, op, args });
  // A request that doesn't parse fails the test here, so it can't be mistaken for a refusal by the
  // operation.
  return request ? dispatchOp(request, createPhone(apis)) : expect.fail(`${operation} was not accepted`);
}

/**
 * Mixes both accepted forms: the start is 16:00 UTC on 2 November, the end midnight UTC on 4
 * November, 32 hours later.
 */
const RANGE = { start: '2026-11-03T00:00:00+08:00', end: '2026-11-04' };
/**
 * 'later' can't be read as a time, so it must come out as a null end.
 */
const event = (id: string, startDate: string, more = {}) => ({
  id,
  title: id,
  startDate,
  endDate: 'later',
  allDay: false,
  ...more,
});

describe('lists', () => {
  test('events come in the order of their start, with readable times and short notes', async () => {
    // 13:00+08:00 is 05:00 UTC, so 'dawn' comes first although its text would sort after 'lunch'.
    // The two lunches start together and keep their given order, so the limit of 2 cuts off the
    // second.
    const events = [
      event('lunch', '2026-11-03T12:00:00Z', { notes: 'n'.repeat(600), location: '' }),
      event('dawn', '2026-11-03T13:00:00+08:00'),
      event('also lunch', '2026-11-03T12:00:00Z'),
    ];
    const listed = await run(
      'calendar:list_events',
      { ...RANGE, limit: 2 },
      { listEvents: async () => events },
    );
    // `count` is the number given, not the number found: three events with a limit of 2 give 2 and
    // `truncated`.
    expect(listed).toEqual({
      count: 2,
      truncated: true,
      events: [
        expect.objectContaining({ id: 'dawn', start: '2026-11-03T05:00:00.000Z', end: null, notes: null }),
        expect.objectContaining({ id: 'lunch', location: null, notes: 'n'.repeat(500) }),
      ],
    });
  });

  // Columns are the limit, the reminders and the contacts. Zero is raised to 1, 2.9 is rounded
  // down, and 1000 is cut to each list's own maximum. The text '3' isn't read as a number.
  test.each([
    [0, 1, 1],
    [2.9, 2, 2],
    [1000, 200, 50],
    ['3', 50, 50],
    [undefined, 50, 20],
  ])('a limit of %s lists %i reminders and %i contacts', async (limit, reminders, contacts) => {
    const reminder = { id: 'r', title: 'Water the beans', dueDate: null, completed: false, notes: null };
    const contact = { id: 'c', name: 'Anna', company: '', jobTitle: null, phones: [], emails: [] };
    // More than the highest limit of 200, so the list is truncated in all rows.
    const listReminders = async () => Array.from({ length: 300 }, () => reminder);
    // Returns as many contacts as it is asked for, so the result can only be known as truncated if
    // one extra is requested.
    const searchContacts = vi.fn(async (_query: string, most: number) =>
      Array.from({ length: most }, () => contact),
    );
    expect(await run('reminders:list_reminders', { limit }, { listReminders })).toMatchObject({
      count: reminders,
      truncated: true,
    });
    const found = await run('contacts:search_contacts', { query: ' Anna ', limit }, { searchContacts });
    expect(found).toMatchObject({ access: 'all', count: contacts, truncated: true });
    expect(found).not.toHaveProperty('note');
    // The query arrives trimmed. With a limit of 1000 the phone is asked for 51 contacts and 50
    // are given.
    expect(searchContacts).toHaveBeenCalledWith('Anna', contacts + 1);
  });

  test('an agent learns when it gets only some of the contacts', async () => {
    const found = await run(
      'contacts:search_contacts',
      { query: 'A' },
      { contactsAccess: async () => 'limited' },
    );
    expect(found).toMatchObject({ access: 'limited', note: expect.stringContaining('SOME contacts') });
  });
});

test('an event without an end takes an hour', async () => {
  const createEvent = vi.fn(async () => 'e1');
  // 'yes' isn't a boolean, so `allDay` becomes false and the request isn't refused. 10:00+01:00 is
  // 09:00 UTC, and the missing end becomes 10:00 UTC.
  const args = { title: ' Dentist ', start: '2026-11-03T10:00:00+01:00', allDay: 'yes' };
  expect(await run('calendar:create_event', args, { createEvent })).toEqual({
    created: true,
    id: 'e1',
    title: 'Dentist',
    start: '2026-11-03T09:00:00.000Z',
    end: '2026-11-03T10:00:00.000Z',
  });
  expect(createEvent).toHaveBeenCalledWith(
    expect.objectContaining({ allDay: false, location: null, notes: null }),
  );
  // An end equal to the start is allowed; only an earlier one is refused.
  expect(await run('calendar:create_event', { ...args, end: args.start })).toMatchObject({ created: true });
});

test('a position is rounded', async () => {
  const fix = {
    latitude: 52.123456789,
    longitude: -4.000001,
    accuracy: 12.6,
    altitude: null,
    timestamp: NOW,
  };
  const currentLocation = vi.fn(async () => ({ ...fix, address: '' }));
  // Coordinates keep five decimals and metres become whole numbers. The unknown accuracy 'best'
  // falls back to 'balanced' without an error.
  expect(await run('location:current_location', { accuracy: 'best' }, { currentLocation })).toMatchObject({
    latitude: 52.12346,
    longitude: -4,
    accuracyMeters: 13,
    altitudeMeters: null,
    time: '2026-11-03T08:00:00.000Z',
    address: null,
  });
  expect(currentLocation).toHaveBeenCalledWith('balanced');
});

// A valid countdown wins over `at`, and 90.7 seconds become 90. As a text, '90' doesn't count, so
// `at` is used. Of the weekdays, the repeated 2, the 9 and the 3.5 are dropped, leaving 2 and 7.
// Hour 0 and minute 0 are real values and must not count as missing.
test.each([
  [{ timerSeconds: 90.7, at: '2026-11-04' }, { timerSeconds: 90 }],
  [{ timerSeconds: '90', at: '2026-11-03T08:00:01Z' }, { fireAtMs: NOW + 1000 }],
  [
    { hour: 7, minute: 30, weekdays: [2, 2, 9, 3.5, 7] },
    { hour: 7, minute: 30, weekdays: [2, 7] },
  ],
  [
    { hour: 0, minute: 0, weekdays: 'Monday' },
    { hour: 0, minute: 0, weekdays: [] },
  ],
])('the alarm %j', async (args, alarm) => {
  // The phone in memory gives back the alarm it receives, so this shows what was passed on, with
  // the label cut from 90 to 80 characters.
  expect(await run('alarms:set_alarm', { label: 'l'.repeat(90), ...args })).toEqual({
    created: true,
    alarm: { label: 'l'.repeat(80), ...alarm },
  });
});

/**
 * Three accessories that keep the refusals apart: the lamp can be changed, the lock is reachable
 * but has nothing writable, and the third has a writable key but can't be reached.
 */
const LAMP = { id: 'lamp', reachable: true, writable: ['power', 'brightness'] };
const LOCK = { id: 'lock', reachable: true, writable: [] };
const AWAY = { id: 'away', reachable: false, writable: ['power'] };
const HOME = { listHome: async () => [LAMP, LOCK, AWAY] };

test('an accessory is changed where it can be', async () => {
  // False is a value to set here, so a check for a missing value must not reject it.
  const change = { accessoryId: 'lamp', characteristic: 'power', value: false };
  expect(await run('home:set_characteristic', change, HOME)).toEqual(change);
});

test('health data goes back 31 days at most', async () => {
  const healthSteps = vi.fn(async () => 'steps');
  const start = new Date(NOW).toISOString();
  const until = (ms: number) => ({ start, end: new Date(NOW + ms).toISOString() });
  // The limit is 31 × 86,400,000 = 2,678,400,000 ms; that span passes, and the next line adds a
  // single millisecond.
  expect(await run('health:read_steps', until(31 * DAY_MS), { healthSteps })).toBe('steps');
  await expect(run('health:read_steps', until(31 * DAY_MS + 1))).rejects.toThrow('longer than 31 days');
});

// The rows also fix the order of checks: an unknown accessory with a null value is refused for the
// value first. An empty `due` is refused as unreadable and isn't treated as left out.
test.each<[string, ToolArguments, string]>([
  ['calendar:list_events', { start: 5 }, 'start must be an ISO 8601 string'],
  ['calendar:list_events', { start: 'May 5, 2026' }, 'start is not a valid date: May 5, 2026'],
  ['calendar:list_events', { start: RANGE.end, end: '2026-11-03' }, 'end is before start'],
  ['calendar:create_event', { title: ' ', start: RANGE.start }, 'title is required'],
  ['reminders:create_reminder', { title: 'Beans', due: '' }, 'due is not a valid date: '],
  ['alarms:set_alarm', { timerSeconds: 0.5 }, 'timerSeconds must be between 1 and 86400'],
  ['alarms:set_alarm', { at: '2026-11-03T08:00:00Z' }, 'at is in the past'],
  ['alarms:set_alarm', { hour: '7', minute: 0 }, 'hour must be 0-23'],
  ['alarms:set_alarm', { hour: 7, minute: 60 }, 'minute must be 0-59'],
  ['home:set_characteristic', { accessoryId: 'lamp' }, 'accessoryId and characteristic are required'],
  [
    'home:set_characteristic',
    { accessoryId: 'none', characteristic: 'power', value: null },
    'value must be a boolean, number or string',
  ],
  [
    'home:set_characteristic',
    { accessoryId: 'none', characteristic: 'power', value: 1 },
    'unknown accessory',
  ],
  [
    'home:set_characteristic',
    { accessoryId: 'away', characteristic: 'power', value: 1 },
    'accessory is not reachable right now',
  ],
  [
    'home:set_characteristic',
    { accessoryId: 'lock', characteristic: 'power', value: 1 },
    'power is not writable on this accessory (writable: none)',
  ],
  ['health:write_steps', {}, 'unknown operation health:write_steps'],
])('%s refuses %j', async (operation, args, message) => {
  // `toThrow` with a text looks for it within the message, so messages may say more than the table
  // does.
  await expect(run(operation, args, HOME)).rejects.toThrow(message);
});

describe('permission', () => {
  // The op is unknown on purpose: "unknown operation" as the answer proves that the request got
  // past the permission step, without reading any health data.
  const request = {
    requestId: 'r',
    machineId: 5,
    deviceId: 'd',
    capability: 'health',
    op: 'nonsense',
    args: [],
  };
  // `mode` decides whether an undetermined permission may lead to a prompt; 'now' gives none.
  const handle = (apis: Partial<DeviceApis>, mode: 'now' | 'on-first-use' = 'on-first-use') => {
    const parsed = parseDeviceToolRequest(request) ?? expect.fail('was not accepted');
    return handleDeviceToolRequest(parsed, createPhone(apis), () => mode);
  };
  const undetermined = async () => 'undetermined' as const;

  test('health data is explained first, and the system asks only who agrees', async () => {
    const requestPermission = vi.fn(async () => 'granted' as const);
    const refuses = { permission: undetermined, requestPermission, explainBeforePrompt: async () => false };
    expect(await handle(refuses)).toEqual({
      ok: false,
      error: 'health access has not been granted on the iPhone.',
    });
    expect(requestPermission).not.toHaveBeenCalled();
    expect(await handle({ permission: undetermined, requestPermission })).toEqual({
      ok: false,
      error: 'unknown operation health:nonsense',
    });
    // The mock is shared by both requests, so one call in total belongs to the user who agreed.
    expect(requestPermission).toHaveBeenCalledOnce();
  });

  test('nobody is asked again who has allowed or refused it', async () => {
    const requestPermission = vi.fn(async () => 'granted' as const);
    expect(await handle({ permission: async () => 'denied', requestPermission })).toEqual({
      ok: false,
      error: 'The user has not allowed health access on the iPhone (Settings > Norvo).',
    });
    // Still undetermined, but with 'now' the request fails without the system's prompt.
    expect(await handle({ permission: undetermined, requestPermission }, 'now')).toMatchObject({ ok: false });
    expect(requestPermission).not.toHaveBeenCalled();
  });

  test('any failure is an answer', async () => {
    // The permission check itself rejects, so this covers failures before any operation runs.
    const failsWith = (error: unknown) => handle({ permission: () => Promise.reject(error) });
    expect(await failsWith(new Error('e'.repeat(600)))).toEqual({ ok: false, error: 'e'.repeat(500) });
    // Something thrown that isn't an Error gives a general text and none of its contents.
    expect(await failsWith({ code: 7 })).toEqual({ ok: false, error: 'iPhone request failed' });
  });
});

test('only requests for a known ability can be answered', () => {
  const request = { requestId: 'r', deviceId: 'd', capability: 'calendar', op: 'list_events', args: 'all' };
  // Arguments that aren't an object become an empty one, and a missing `machineId` becomes null;
  // neither makes the request invalid.
  expect(parseDeviceToolRequest(request)).toEqual({ ...request, machineId: null, args: {} });
  // Each variant spoils one field of a request that was accepted above, so that field alone causes
  // the null.
  for (const wrong of [{ capability: 'camera' }, { requestId: '' }, { deviceId: 5 }, { op: undefined }]) {
    expect(parseDeviceToolRequest({ ...request, ...wrong })).toBeNull();
  }
  expect(parseDeviceToolRequest('request')).toBeNull();
});
