/**
 * Reads what a machine lists, such as its plugins. All views of a list share its calls and answers, and are notified of
 * every change.
 */

import { settleWithin } from '@/net/withTimeout';
import { type AppEventName, subscribeAppEvent } from '@/sync/machines/appEvents';
import { forgetOnMachineReturn } from '@/sync/machines/machineReturns';
import { captureAccount } from '@/sync/server/captureAccount';
import { elapsedSince } from '@/utils/clock';
import { asJsonObject, textOf } from '@/utils/json';
import { createListeners } from '@/utils/listeners';
import { RecentMap } from '@/utils/RecentMap';

const KEPT_LISTS = 64;
/** How long a read that needs a newer answer waits for the call on its way, which the machine may never answer. */
const EARLIER_CALL_MS = 2_000;

export type MachineReader<Data> = {
  /**
   * Simultaneous reads share one call. They never get an answer that was requested before a change or a forced read.
   * `part` names one of several lists, such as a project's folder.
   */
  read(machineId: string, options?: { part?: string; force?: boolean }): Promise<Data>;
  /** The latest answer, however old. */
  cached(machineId: string, part?: string): Data | undefined;
  /**
   * Call it after a change; without an id it applies to every machine. It reads nothing itself, but notifies the views.
   */
  invalidate(machineId?: string | null): void;
  /** Runs an operation that changes the list. The views then read the list again, even if the operation failed. */
  change<Answer>(machineId: string, operation: () => Promise<Answer>): Promise<Answer>;
  /** Makes the views read the list again though nothing has changed, since they may have stopped waiting for it. */
  announce(machineId: string): void;
  /**
   * Calls back whenever the list may have changed, here or on the machine. Null stands for all machines: the callback
   * gets the id of the one that has changed, or null for each of them.
   */
  subscribe(machineId: string | null, listener: (changedId: string | null) => void): () => void;
};

type Call<Data> = { revision: number; answer: Promise<Data> };

type Entry<Data> = {
  machineId: string;
  /** Another account neither sees the answer nor joins the call. */
  isOfThisAccount: () => boolean;
  /** Incremented whenever earlier answers, including one on its way, may be out of date. */
  revision: number;
  /** `revision` is that of the entry when the answer was requested. */
  answer: { data: Data; at: number; revision: number } | null;
  running: Call<Data> | null;
};

/** An answer serves for `freshMs`. `changedBy` names the events that report a change on a machine, whose id is in their detail. */
export function createMachineReader<Data>(
  name: string,
  request: (machineId: string, part?: string) => Promise<Data>,
  { freshMs, changedBy = [] }: { freshMs: number; changedBy?: readonly AppEventName[] },
): MachineReader<Data> {
  const lists = new RecentMap<string, Entry<Data>>(KEPT_LISTS);
  const changes = createListeners<[machineId: string | null]>(name);

  const keyOf = (machineId: string, part: string | undefined) => JSON.stringify([machineId, part]);

  function knownEntry(machineId: string, part: string | undefined): Entry<Data> | undefined {
    const known = lists.get(keyOf(machineId, part));
    return known?.isOfThisAccount() ? known : undefined;
  }

  function entryOf(machineId: string, part: string | undefined): Entry<Data> {
    const known = knownEntry(machineId, part);
    if (known) return known;
    const isOfThisAccount = captureAccount();
    const entry = { machineId, isOfThisAccount, revision: 0, answer: null, running: null };
    lists.set(keyOf(machineId, part), entry);
    return entry;
  }

  function start(entry: Entry<Data>, ask: () => Promise<Data>): Call<Data> {
    const { revision } = entry;
    const run = async () => {
      try {
        const data = await ask();
        if (entry.revision === revision) entry.answer = { data, at: Date.now(), revision };
        return data;
      } finally {
        if (entry.running === call) entry.running = null;
      }
    };
    const call = { revision, answer: Promise.resolve().then(run) };
    entry.running = call;
    return call;
  }

  async function readEntry(entry: Entry<Data>, ask: () => Promise<Data>, maxAgeMs = freshMs): Promise<Data> {
    const { revision, answer, running } = entry;
    if (answer?.revision === revision && elapsedSince(answer.at) < maxAgeMs) return answer.data;
    if (running && running.revision < revision) {
      // A newer answer is needed than the one on its way, whose failure only concerns its own callers.
      await settleWithin(running.answer, EARLIER_CALL_MS, 'No answer yet').catch(() => {});
      if (entry.running === running) start(entry, ask);
      return readEntry(entry, ask, Number.POSITIVE_INFINITY);
    }
    const call = running ?? start(entry, ask);
    const data = await call.answer;
    if (call.revision === entry.revision) return data;
    // Something has changed since the request was sent. Whatever was requested after that will do.
    return readEntry(entry, ask, Number.POSITIVE_INFINITY);
  }

  function outdate(isMeant: (machineId: string) => boolean): Entry<Data>[] {
    const entries = [...lists.keys()].flatMap((key) => lists.peek(key) ?? []);
    const outdated = entries.filter(({ machineId }) => isMeant(machineId));
    for (const entry of outdated) entry.revision += 1;
    return outdated;
  }

  function invalidate(machineId: string | null = null): void {
    outdate((id) => machineId === null || id === machineId);
    changes.emit(machineId);
  }

  function onEvent(callback: (machineId: string | null) => void): () => void {
    const stops = changedBy.map((event) =>
      subscribeAppEvent(event, (detail) => callback(textOf(asJsonObject(detail).machineId) || null)),
    );
    return () => {
      for (const stop of stops) stop();
    };
  }

  forgetOnMachineReturn((machineIds) => {
    // A call that was interrupted by the machine's absence may stay pending for long, so new reads don't join it.
    for (const entry of outdate((id) => machineIds.has(id))) entry.running = null;
  });
  onEvent(invalidate);

  return {
    read(machineId, { part, force = false } = {}) {
      const entry = entryOf(machineId, part);
      if (force) entry.revision += 1;
      return readEntry(entry, () => request(machineId, part));
    },
    cached: (machineId, part) => knownEntry(machineId, part)?.answer?.data,
    invalidate,
    async change(machineId, operation) {
      let isAnnounced = false;
      const stop = onEvent((changed) => {
        isAnnounced ||= changed === machineId;
      });
      try {
        return await operation();
      } finally {
        stop();
        // The machine's own event has already caused a read, which would only start again.
        if (!isAnnounced) invalidate(machineId);
      }
    },
    announce: changes.emit,
    subscribe: (machineId, listener) =>
      changes.subscribe((changed) => {
        if (changed === null || machineId === null || changed === machineId) listener(changed);
      }),
  };
}
