/*
 * Builds the phone's APIs from fake platform modules and checks how they choose a calendar, fill
 * gaps in what the system gives, and report features that are absent. `phoneWith` supplies a phone
 * where everything is permitted, and each test overrides only the parts it is about. The presenter
 * of explanations is shared by the whole module rather than held by a phone, so its test sets it
 * back to null. The last tests search an address book directly, through a fake `page`.
 */
import { expect, test, vi } from 'vitest';
import type { DeviceCalendar } from '@/platform/deviceCalendar';
import type { DeviceContact } from '@/platform/deviceContacts';
import type { DeviceAddress, DeviceLocation } from '@/platform/deviceLocation';
import type { DevicePermission } from '@/platform/devicePermission';
import type { DeviceSystemModule } from '@/platform/deviceSystemModule';
import { searchDeviceContacts } from './contactSearch';
import { createDeviceApis, setExplainPresenter } from './nativeDeviceApis';

const WORK = { id: 'work', allowsModifications: true };
const HOLIDAYS = { id: 'holidays', allowsModifications: false };
const EVENT = {
  title: 'Dentist',
  start: new Date(0),
  end: new Date(0),
  allDay: false,
  location: null,
  notes: null,
};
const NEEDS_UPDATE = 'This version of the Norvo app does not include that iPhone feature yet; update the app';

/**
 * The given parts are spread over the defaults, so a single function can be swapped while the rest
 * of that module keeps working.
 */
function phoneWith(parts: {
  calendar?: Partial<DeviceCalendar>;
  location?: Partial<DeviceLocation>;
  system?: DeviceSystemModule;
}) {
  const permission = async (): Promise<DevicePermission> => 'granted';
  const allowed = { permission, requestPermission: permission };
  const calendar: DeviceCalendar = {
    ...allowed,
    calendars: async () => [],
    // Having no default is the normal case here, which sends a test to the list of calendars
    // unless it brings its own default.
    defaultCalendar: () => Promise.reject(new Error('none is chosen')),
    events: async () => [],
    // The id that comes back names the calendar, so a test can read the choice from the result.
    createEvent: async (calendarId) => `in ${calendarId}`,
    reminders: async () => [],
    createReminder: async (calendarId) => `in ${calendarId}`,
    completeReminder: async () => {},
    ...parts.calendar,
  };
  const location: DeviceLocation = {
    ...allowed,
    isOn: async () => true,
    position: async () => ({ latitude: 1, longitude: 2, accuracy: 3, altitude: null, timestamp: 4 }),
    addresses: async () => [],
    ...parts.location,
  };
  return createDeviceApis({
    calendar: async () => calendar,
    // Null stands for a module that this build lacks; the contacts checks below rely on it.
    contacts: async () => null,
    location: async () => location,
    systemModule: () => parts.system ?? null,
  });
}

test('a new event goes into the default calendar, else into the first that can be changed', async () => {
  const calendars = async () => [HOLIDAYS, WORK];
  const defaultCalendar = async () => ({ id: 'default', allowsModifications: true });
  expect(await phoneWith({ calendar: { calendars, defaultCalendar } }).createEvent(EVENT)).toBe('in default');
  // `HOLIDAYS` comes first in the list but can't be changed, so it is passed over for `WORK`.
  expect(await phoneWith({ calendar: { calendars } }).createEvent(EVENT)).toBe('in work');
  const readOnly = phoneWith({ calendar: { calendars: async () => [HOLIDAYS] } });
  await expect(readOnly.createEvent(EVENT)).rejects.toThrow('No writable calendar on this iPhone');
  // Without one that can be changed, the system says what is wrong with the list.
  expect(await readOnly.createReminder({ title: 'Beans', due: null, notes: null })).toBe('in holidays');
});

test('without any list there is nothing to read, and no place for a reminder', async () => {
  const events = vi.fn();
  const phone = phoneWith({ calendar: { events } });
  expect(await phone.listEvents(new Date(0), new Date(1))).toEqual([]);
  // With no calendars to name, the system is not even asked for events.
  expect(events).not.toHaveBeenCalled();
  const adding = phone.createReminder({ title: 'Beans', due: null, notes: null });
  await expect(adding).rejects.toThrow('No Reminders list on this iPhone');
});

test('completed reminders are listed on request only', async () => {
  // The second reminder has neither an id nor a completed flag; it is listed with an empty id and
  // counts as open.
  const reminders = async () => [{ id: 'done', completed: true }, { title: 'Beans' }];
  const phone = phoneWith({ calendar: { reminders, calendars: async () => [WORK] } });
  const open = { id: '', title: 'Beans', dueDate: null, completed: false, notes: null };
  expect(await phone.listReminders(false)).toEqual([open]);
  expect(await phone.listReminders(true)).toHaveLength(2);
});

test('what the native module lacks is unsupported', async () => {
  const alarmList = async () => ['alarm'];
  const ask = async () => 'granted';
  const unknown = async () => 'provisional';
  // Alarms can be listed and their permission read, but unlike home they have no function here
  // that requests it.
  const phone = phoneWith({
    system: { alarmList, alarmAuthorization: ask, homeAuthorization: unknown, homeRequestAuthorization: ask },
  });
  expect(await phone.permission('alarms')).toBe('unsupported');
  // "provisional" is not one of the app's permission states, so it is taken as unsupported.
  expect(await phone.permission('home')).toBe('unsupported');
  expect(await phone.requestPermission('home')).toBe('granted');
  expect(await phone.permission('contacts')).toBe('unsupported');
  // Listing works on its own, although the permission for alarms was reported as unsupported.
  expect(await phone.listAlarms()).toEqual(['alarm']);
  await expect(phone.healthSteps(new Date(0), new Date(1))).rejects.toThrow(NEEDS_UPDATE);
  await expect(phone.searchContacts('Anna', 1)).rejects.toThrow(NEEDS_UPDATE);
});

test('a position has an address where one can be found', async () => {
  const place: DeviceAddress = {
    country: 'Germany',
    region: 'Berlin',
    city: 'Berlin',
    district: null,
    street: 'Lindenallee',
    name: '',
  };
  const find = (location: Partial<DeviceLocation>) => phoneWith({ location }).currentLocation('high');
  // Region and city are both Berlin and appear once; the null district and the empty name are left
  // out.
  expect(await find({ addresses: async () => [place] })).toMatchObject({
    address: 'Germany Berlin Lindenallee',
  });
  const offline = () => Promise.reject(new Error('offline'));
  // A failed address lookup costs only the address, and the position is still given.
  expect(await find({ addresses: offline })).toMatchObject({ latitude: 1, address: null });
  await expect(find({ isOn: async () => false })).rejects.toThrow('switched off');
});

test('an explanation that nobody can show counts as refused', async () => {
  const phone = phoneWith({});
  expect(await phone.explainBeforePrompt('health')).toBe(false);
  // Takes effect on the phone made above, since the presenter is looked up when an explanation is
  // needed.
  setExplainPresenter(async (capability) => capability === 'health');
  expect(await phone.explainBeforePrompt('health')).toBe(true);
  setExplainPresenter(null);
  expect(await phone.explainBeforePrompt('health')).toBe(false);
});

const contact = (more: Partial<DeviceContact>): DeviceContact => ({ phones: [], emails: [], ...more });
/**
 * The null phone and the empty email check that gaps in an entry are skipped. Anna has no full
 * name, so hers is put together from its parts.
 */
const BOOK = [
  contact({ name: '', firstName: 'Anna', lastName: null, phones: ['+86 138 0000 0000', null] }),
  contact({ name: 'Ben Kim', company: 'Garden AB12', phones: ['138 0000 0000'] }),
  contact({ name: 'Cem', emails: ['', 'Cem@Example.org'] }),
];

// "+86 138" shrinks to 86138, which only Anna's number contains, while 1380000 is in both numbers.
// "xy13" leaves just 13, too short for phones, though both contain it.
test.each([
  ['ANNA', ['Anna']],
  ['+86 138', ['Anna']],
  ['138-0000', ['Anna', 'Ben Kim']],
  ['ab12', ['Ben Kim']],
  ['xy13', []],
  ['@example', ['Cem']],
  [' ', []],
])('the search for "%s" finds %j', async (query, names) => {
  const page = async () => ({ contacts: BOOK, hasNextPage: false });
  const found = await searchDeviceContacts({ page }, query, 9);
  expect(found.map(({ name }) => name)).toEqual(names);
});

test('a search reads no more pages than it needs, and 40 at most', async () => {
  // There is always a next page, so only enough matches or the search's own limit can end it. The
  // people are on the third page.
  const page = vi.fn(async (offset: number) => ({
    contacts: offset === 1000 ? BOOK : [],
    hasNextPage: true,
  }));
  // Anna fills the limit of one, so Ben, who matches as well, is left out and no fourth page is
  // read.
  expect(await searchDeviceContacts({ page }, '138', 1)).toHaveLength(1);
  expect(page.mock.calls).toEqual([
    [0, 500],
    [500, 500],
    [1000, 500],
  ]);
  // Forgets the calls but keeps the fake pages.
  page.mockClear();
  // Only two people match, so a limit of three is never reached and the search runs through to
  // offset 19,500, its 40th page.
  expect(await searchDeviceContacts({ page }, '138', 3)).toHaveLength(2);
  expect(page).toHaveBeenCalledTimes(40);
});
