/** The scheduled tasks of each machine, read once for all who show them. */
import { asJsonObject } from '@/utils/json';
import { createListeners, type Listeners } from '@/utils/listeners';
import { subscribeAppEvent } from '../engine/appEvents';
import { forgetOnMachineReturn } from '../machines/machineReturns';
import { machineListScheduledTasksStrict, type ScheduledTask } from '../ops/scheduledTasks';

export const SCHEDULED_TASKS_FRESH_MS = 20_000;

type Tasks = readonly ScheduledTask[];

type Entry = {
  tasks: Tasks | null;
  storedAtMs: number;
  /** Something has changed since the list was read. */
  stale: boolean;
  /** Rises whenever what is being read may be out of date. */
  revision: number;
  reading: { revision: number; answer: Promise<Tasks> } | null;
  changes: Listeners<[]>;
};

export function createScheduledTasksReader(read: (machineId: string) => Promise<Tasks>, now: () => number) {
  const entries = new Map<string, Entry>();

  function entryOf(machineId: string): Entry {
    const entry = entries.get(machineId) ?? {
      tasks: null,
      storedAtMs: 0,
      stale: true,
      revision: 0,
      reading: null,
      changes: createListeners('scheduled tasks'),
    };
    entries.set(machineId, entry);
    return entry;
  }

  function freshTasks({ tasks, stale, storedAtMs }: Entry): Tasks | null {
    return !stale && now() - storedAtMs < SCHEDULED_TASKS_FRESH_MS ? tasks : null;
  }

  function start(machineId: string, entry: Entry): Promise<Tasks> {
    const { revision } = entry;
    const call = async () => {
      try {
        const tasks = await read(machineId);
        // A list that was out of date before it came still serves those who asked for it.
        if (entry.revision === revision) Object.assign(entry, { tasks, storedAtMs: now(), stale: false });
        return tasks;
      } finally {
        if (entry.reading === reading) entry.reading = null;
      }
    };
    const reading = { revision, answer: Promise.resolve().then(call) };
    entry.reading = reading;
    return reading.answer;
  }

  /** A forced read ends with a list that was asked for after the force. */
  async function readTasks(machineId: string, { force = false } = {}): Promise<Tasks> {
    const entry = entryOf(machineId);
    if (force) {
      entry.revision += 1;
      entry.stale = true;
    }
    const wanted = entry.revision;
    const earlier = entry.reading;
    if (earlier?.revision === wanted) return earlier.answer;
    // What follows needs a newer list than the one on its way. Its failure is for those who asked for it.
    await earlier?.answer.catch(() => {});
    if (entry.reading) return entry.reading.revision >= wanted ? entry.reading.answer : readTasks(machineId);
    return freshTasks(entry) ?? start(machineId, entry);
  }

  return {
    read: readTasks,
    /** The latest list, however old; null when there is none. */
    cached: (machineId: string): Tasks | null => entries.get(machineId)?.tasks ?? null,
    /** Without an id, for every machine. Reads nothing: those who show the list decide. */
    invalidate(machineId?: string | null): void {
      for (const entry of machineId ? [entryOf(machineId)] : [...entries.values()]) {
        entry.revision += 1;
        entry.stale = true;
        entry.changes.emit();
      }
    },
    subscribe: (machineId: string, listener: () => void) => entryOf(machineId).changes.subscribe(listener),
  };
}

const reader = createScheduledTasksReader(machineListScheduledTasksStrict, Date.now);

export const readScheduledTasks = reader.read;
export const cachedScheduledTasks = reader.cached;
export const invalidateScheduledTasks = reader.invalidate;

forgetOnMachineReturn((machineIds) => {
  for (const id of machineIds) invalidateScheduledTasks(id);
});

let hearsMachines = false;

/** Calls back whenever the list may have changed, here or on the machine. */
export function subscribeScheduledTasks(machineId: string, listener: () => void): () => void {
  if (!hearsMachines) {
    hearsMachines = true;
    subscribeAppEvent('norvo:scheduled-tasks-updated', (detail) => {
      const { machineId: changed } = asJsonObject(detail);
      invalidateScheduledTasks(typeof changed === 'string' ? changed : null);
    });
  }
  return reader.subscribe(machineId, listener);
}
