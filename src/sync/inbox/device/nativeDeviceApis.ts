/** The only way to the phone's own data: calendar, reminders, contacts, location, alarms, home accessories and health. */
import {
  type DeviceCalendarEvent,
  type DeviceCalendarList,
  loadDeviceCalendar,
  type NewCalendarEvent,
  type NewReminder,
} from '@/platform/deviceCalendar';
import { type ContactsAccess, loadDeviceContacts } from '@/platform/deviceContacts';
import {
  type DeviceAddress,
  type DevicePosition,
  type LocationAccuracy,
  loadDeviceLocation,
} from '@/platform/deviceLocation';
import { type DevicePermission, toDevicePermission } from '@/platform/devicePermission';
import {
  type DeviceSystemModule,
  deviceSystemModule,
  type HomeAccessory,
  type HomeChange,
  type NewAlarm,
} from '@/platform/deviceSystemModule';
import type { DeviceCapability } from './capabilities';
import { type ContactRecord, searchDeviceContacts } from './contactSearch';

/**
 * What `listReminders` gives. The mapping there fills in fields that the store leaves undefined.
 */
type ReminderRecord = {
  id: string;
  title: string;
  dueDate: string | Date | null;
  completed: boolean;
  notes: string | null;
};

/**
 * The address is null when its lookup fails or finds nothing; the position still counts.
 */
type LocationFix = DevicePosition & { address: string | null };

export type DeviceApis = {
  /** Shows the app's own explanation; true when the user agreed to go on to the system's prompt. */
  explainBeforePrompt(capability: DeviceCapability): Promise<boolean>;
  /** Shows no prompt. */
  permission(capability: DeviceCapability): Promise<DevicePermission>;
  /** Shows the system's prompt where the system still does. */
  requestPermission(capability: DeviceCapability): Promise<DevicePermission>;
  /**
   * The order is whatever the store gives, since nothing is sorted here.
   */
  listEvents(start: Date, end: Date): Promise<DeviceCalendarEvent[]>;
  /** Gives the new event's id. */
  createEvent(event: NewCalendarEvent): Promise<string>;
  listReminders(includeCompleted: boolean): Promise<ReminderRecord[]>;
  /** Gives the new reminder's id. */
  createReminder(reminder: NewReminder): Promise<string>;
  completeReminder(id: string): Promise<void>;
  contactsAccess(): Promise<ContactsAccess>;
  /**
   * `most` caps the result. A caller that wants to know whether more exist asks for one more than
   * it shows.
   */
  searchContacts(query: string, most: number): Promise<ContactRecord[]>;
  /**
   * The `unknown` results here and below come straight from the native module, so callers must
   * narrow them themselves.
   */
  listAlarms(): Promise<unknown[]>;
  setAlarm(alarm: NewAlarm): Promise<unknown>;
  cancelAlarm(id: string): Promise<unknown>;
  listHome(): Promise<HomeAccessory[]>;
  setHome(change: HomeChange): Promise<unknown>;
  healthSteps(start: Date, end: Date): Promise<unknown>;
  healthSleep(start: Date, end: Date): Promise<unknown>;
  currentLocation(accuracy: LocationAccuracy): Promise<LocationFix>;
};

export type ExplainPresenter = (capability: DeviceCapability) => Promise<boolean>;

/**
 * Holds the loaders, not what they load. Nothing is loaded until a method needs it, and
 * `createDeviceApis` can be given other loaders.
 */
const PHONE = {
  calendar: loadDeviceCalendar,
  contacts: loadDeviceContacts,
  location: loadDeviceLocation,
  systemModule: deviceSystemModule,
};

const NOT_INCLUDED = 'This version of the Norvo app does not include that iPhone feature yet; update the app';

/**
 * Shared by the whole module: all objects from `createDeviceApis` use the same presenter,
 * whichever phone they were given.
 */
let presenter: ExplainPresenter | null = null;

/**
 * The presenter is read at each call, so it may be set after `nativeDeviceApis` exists. Null takes
 * it away again.
 */
export function setExplainPresenter(next: ExplainPresenter | null): void {
  presenter = next;
}

/**
 * Runs on import, so `PHONE` must stand above it. The helper constants at the end of the module
 * may stand below, because only later method calls read them.
 */
export const nativeDeviceApis = createDeviceApis(PHONE);

/**
 * The methods ask `phone` for their module at each call and keep none. A missing module rejects
 * with `NOT_INCLUDED`, except in the two permission methods, which answer 'unsupported'.
 */
export function createDeviceApis(phone: typeof PHONE): DeviceApis {
  const calendar = async () => included(await phone.calendar());

  return {
    // Without a presenter nobody can agree, so the answer is false and not a silent yes.
    explainBeforePrompt: async (capability) => (presenter ? presenter(capability) : false),
    // `??` looks at the promise that `read` returns, not at the permission inside it. So
    // 'unsupported' stands only for a missing pair, and a failing `read` still rejects.
    permission: async (capability) => (await permissionOf(phone, capability))?.read() ?? 'unsupported',
    requestPermission: async (capability) => (await permissionOf(phone, capability))?.ask() ?? 'unsupported',

    async listEvents(start, end) {
      const store = await calendar();
      const ids = idsOf(await store.calendars('event'));
      // Without an event calendar the store isn't asked for events at all.
      return ids.length ? store.events(ids, start, end) : [];
    },
    async createEvent(event) {
      const store = await calendar();
      // Fails where the user has chosen no default calendar.
      const preferred = await store.defaultCalendar().catch(() => null);
      // A default calendar is taken as it is. Only when there is none, or reading it failed, does
      // the first calendar that allows changes take its place.
      const target = preferred ?? (await store.calendars('event')).find(isWritable);
      if (!target) throw new Error('No writable calendar on this iPhone');
      return store.createEvent(target.id, event);
    },

    async listReminders(includeCompleted) {
      const store = await calendar();
      const ids = idsOf(await store.calendars('reminder'));
      const reminders = ids.length ? await store.reminders(ids) : [];
      // The filter runs before the defaults: a reminder whose `completed` is undefined counts as
      // open, stays in the list and is then given as false.
      return reminders
        .filter(({ completed }) => includeCompleted || !completed)
        .map(({ id = '', title = '', dueDate = null, completed = false, notes = null }) => ({
          id,
          title,
          dueDate,
          completed,
          notes,
        }));
    },
    async createReminder(reminder) {
      const store = await calendar();
      const lists = await store.calendars('reminder');
      // Falls back to the first list even if it isn't marked as writable and leaves the outcome to
      // the store. So the error below means that there is no list at all.
      const target = lists.find(isWritable) ?? lists[0];
      if (!target) throw new Error('No Reminders list on this iPhone');
      return store.createReminder(target.id, reminder);
    },
    // The moment of the call becomes the completion date.
    completeReminder: async (id) => (await calendar()).completeReminder(id, new Date()),

    // The brackets make `??` test the awaited answer: where the module gives no access level, it
    // counts as 'all'.
    contactsAccess: async () => (await included(await phone.contacts()).access()) ?? 'all',
    searchContacts: async (query, most) =>
      searchDeviceContacts(included(await phone.contacts()), query, most),

    // `async` matters here and below: `nativeFunction` throws at once when something is missing,
    // and this turns the throw into a rejected promise. The function is called detached from its
    // module, so it can't rely on `this`.
    listAlarms: async () => nativeFunction(phone, 'alarmList')(),
    setAlarm: async (alarm) => nativeFunction(phone, 'alarmSchedule')(alarm),
    cancelAlarm: async (id) => nativeFunction(phone, 'alarmCancel')(id),
    listHome: async () => nativeFunction(phone, 'homeList')(),
    setHome: async (change) => nativeFunction(phone, 'homeSet')(change),
    // Dates cross to the native side as milliseconds since the epoch.
    healthSteps: async (start, end) =>
      nativeFunction(phone, 'healthSteps')({ startMs: start.getTime(), endMs: end.getTime() }),
    healthSleep: async (start, end) =>
      nativeFunction(phone, 'healthSleep')({ startMs: start.getTime(), endMs: end.getTime() }),

    async currentLocation(accuracy) {
      const service = included(await phone.location());
      // Checked before the position is requested, so the user gets a clear reason. From here on a
      // failing position rejects the call, while a failing address doesn't.
      if (!(await service.isOn())) throw new Error('Location Services are switched off on this iPhone');
      const position = await service.position(accuracy);
      // The address needs the network, the position doesn't.
      const [nearest] = await service.addresses(position).catch(() => []);
      return { ...position, address: nearest ? addressText(nearest) : null };
    },
  };
}

/**
 * Two deferred calls: building the pair neither reads the permission nor prompts.
 */
type PermissionPair = { read(): Promise<DevicePermission>; ask(): Promise<DevicePermission> };

/** Null where this build or device lacks the ability. */
async function permissionOf(
  phone: typeof PHONE,
  capability: DeviceCapability,
): Promise<PermissionPair | null> {
  // There is no default case, so under strict type checks a new capability must get its own case
  // before this compiles.
  switch (capability) {
    case 'calendar':
    case 'reminders': {
      // Both capabilities share one store but have separate permissions, told apart by this kind.
      const kind = capability === 'calendar' ? 'event' : 'reminder';
      const store = await phone.calendar();
      return store && { read: () => store.permission(kind), ask: () => store.requestPermission(kind) };
    }
    case 'contacts':
    case 'location': {
      // The capability doubles as the key in `PHONE`, so the two names must stay the same.
      const service = await phone[capability]();
      return service && { read: () => service.permission(), ask: () => service.requestPermission() };
    }
    case 'alarms':
    case 'home':
    case 'health': {
      const module = phone.systemModule();
      // Builds the native names: 'alarms' loses its s and gives `alarmAuthorization` and
      // `alarmRequestAuthorization`, while 'home' gives `homeAuthorization`.
      const prefix = capability === 'alarms' ? 'alarm' : capability;
      // Both functions must be there; a module with only one of them counts as lacking the
      // ability.
      if (!module?.[`${prefix}Authorization`] || !module[`${prefix}RequestAuthorization`]) return null;
      return {
        read: async () => toDevicePermission(await module[`${prefix}Authorization`]?.()),
        ask: async () => toDevicePermission(await module[`${prefix}RequestAuthorization`]?.()),
      };
    }
  }
}

/**
 * A missing module and a module without this function end in the same error.
 */
function nativeFunction<Name extends keyof DeviceSystemModule>(phone: typeof PHONE, name: Name) {
  return included(phone.systemModule()?.[name]);
}

/**
 * Only null and undefined count as missing; other falsy values pass.
 */
function included<Part>(part: Part): NonNullable<Part> {
  if (part === null || part === undefined) throw new Error(NOT_INCLUDED);
  return part;
}

const idsOf = (calendars: readonly DeviceCalendarList[]) => calendars.map(({ id }) => id);
const isWritable = (calendar: DeviceCalendarList) => calendar.allowsModifications;

/** Goes from the country to the house. City and region often have the same name. */
function addressText({ country, region, city, district, street, name }: DeviceAddress): string | null {
  // A Set keeps the first place of a repeated name: Singapore, Singapore, Singapore, null, Orchard
  // Road becomes "Singapore Orchard Road". Empty parts are dropped before that.
  const parts = new Set([country, region, city, district, street, name].filter(Boolean));
  return [...parts].join(' ') || null;
}
