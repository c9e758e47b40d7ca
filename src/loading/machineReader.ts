/**
 * One way to read what a machine lists, such as its plugins: whoever shows a list shares its calls and its answers, and
 * hears of every change to it.
 */
import { type AppEventName, subscribeAppEvent } from '@/sync/machines/appEvents';
import { forgetOnMachineReturn } from '@/sync/machines/machineReturns';
import { asJsonObject, textOf } from '@/utils/json';
import { createListeners } from '@/utils/listeners';
import { RecentMap } from '@/utils/RecentMap';

const KEPT_LISTS = 64;

export type MachineReader<Data> = {
  /**
   * Of several that read at once only the first calls the machine. Nobody gets an answer that was asked for before a change
   * or a forced read. `part` names one of several lists, such as a project's folder.
   */
  read(machineId: string, options?: { part?: string; force?: boolean }): Promise<Data>;
  /** The latest answer, however old. */
  cached(machineId: string, part?: string): Data | undefined;
  /** After a change; without an id, for every machine. Reads nothing: those who show the list decide. */
  invalidate(machineId?: string | null): void;
  /** Has those who show the list read it again, though nothing has changed: they may have stopped waiting for it. */
  announce(machineId: string): void;
  /** Calls back whenever the list may have changed, here or on the machine. */
  subscribe(machineId: string, listener: () => void): () => void;
};

type Entry<Data> = {
  answer: { data: Data; at: number } | null;
  /** Something has changed since the answer was asked for. */
  isStale: boolean;
  /** Rises whenever what is being read may be out of date. */
  revision: number;
  reading: { revision: number; answer: Promise<Data> } | null;
};

/** `changedBy` names the events that tell of a change on a machine, whose id stands in their detail. */
export function createMachineReader<Data>(
  name: string,
  call: (machineId: string, part?: string) => Promise<Data>,
  { freshMs, changedBy = [] }: { freshMs: number; changedBy?: readonly AppEventName[] },
): MachineReader<Data> {
  const lists = new RecentMap<string, { machineId: string; entry: Entry<Data> }>(KEPT_LISTS);
  const changes = createListeners<[machineId: string | null]>(name);

  const keyOf = (machineId: string, part: string | undefined) => JSON.stringify([machineId, part]);

  function entryOf(machineId: string, part: string | undefined): Entry<Data> {
    const key = keyOf(machineId, part);
    const known = lists.get(key);
    if (known) return known.entry;
    const entry: Entry<Data> = { answer: null, isStale: true, revision: 0, reading: null };
    lists.set(key, { machineId, entry });
    return entry;
  }

  function start(entry: Entry<Data>, ask: () => Promise<Data>): Promise<Data> {
    const { revision } = entry;
    const run = async () => {
      try {
        const data = await ask();
        if (entry.revision === revision) {
          Object.assign(entry, { answer: { data, at: Date.now() }, isStale: false });
          return data;
        }
      } finally {
        if (entry.reading === reading) entry.reading = null;
      }
      // Something has changed since the machine was asked.
      return readEntry(entry, ask);
    };
    const reading = { revision, answer: Promise.resolve().then(run) };
    entry.reading = reading;
    return reading.answer;
  }

  async function readEntry(entry: Entry<Data>, ask: () => Promise<Data>): Promise<Data> {
    const wanted = entry.revision;
    const earlier = entry.reading;
    if (earlier?.revision === wanted) return earlier.answer;
    // What follows needs a newer answer than the one on its way. Its failure is for those who asked for it.
    await earlier?.answer.catch(() => {});
    if (entry.reading) return entry.reading.revision >= wanted ? entry.reading.answer : readEntry(entry, ask);
    const { answer, isStale } = entry;
    return answer && !isStale && Date.now() - answer.at < freshMs ? answer.data : start(entry, ask);
  }

  function outdate(isMeant: (machineId: string) => boolean): void {
    for (const key of lists.keys()) {
      const known = lists.peek(key);
      if (!known || !isMeant(known.machineId)) continue;
      known.entry.revision += 1;
      known.entry.isStale = true;
    }
  }

  function invalidate(machineId: string | null = null): void {
    outdate((id) => machineId === null || id === machineId);
    changes.emit(machineId);
  }

  forgetOnMachineReturn((machineIds) => outdate((id) => machineIds.has(id)));
  for (const event of changedBy) {
    subscribeAppEvent(event, (detail) => invalidate(textOf(asJsonObject(detail).machineId) || null));
  }

  return {
    read(machineId, { part, force = false } = {}) {
      const entry = entryOf(machineId, part);
      if (force) {
        entry.revision += 1;
        entry.isStale = true;
      }
      return readEntry(entry, () => call(machineId, part));
    },
    cached: (machineId, part) => lists.peek(keyOf(machineId, part))?.entry.answer?.data,
    invalidate,
    announce: changes.emit,
    subscribe: (machineId, listener) =>
      changes.subscribe((changed) => {
        if (changed === null || changed === machineId) listener();
      }),
  };
}
