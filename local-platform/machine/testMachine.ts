/** A machine for tests: it keeps its records in memory and its events in a list, and the test controls its time. */
import { readFileSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setImmediate as nextTurnOfTheLoop } from 'node:timers/promises';
import { expect } from 'vitest';
import type { RecordStore } from '../contract';
import type { Clock } from './clock';
import { startMachineOn } from './machine';
import type { SessionView } from './sessionRecord';
import type { StreamItem, TranscriptRow } from './transcript/rows';

/** Returns copies of the records, as a file would. */
export function memoryStore(): RecordStore {
  const records = new Map<string, string>();
  return {
    // Parsing on each read gives the caller its own object, so changing it does not alter the
    // stored record until `set` is called.
    get: (key) => (records.has(key) ? JSON.parse(records.get(key) ?? '') : undefined),
    set: (key, value) => void records.set(key, JSON.stringify(value)),
    delete: (key) => void records.delete(key),
    entries: (prefix) =>
      [...records].filter(([key]) => key.startsWith(prefix)).map(([key, value]) => [key, JSON.parse(value)]),
    close: async () => undefined,
  };
}

/** Time stands still until the test waits for something. Then it jumps from one due sleep to the next. */
export class TestClock implements Clock {
  /**
   * A fixed start makes the times in test results repeatable.
   */
  #now = Date.UTC(2030, 0, 1);
  #sleeps = new Set<{ at: number; wake: () => void }>();

  now = () => this.#now;

  sleep = (ms: number, signal?: AbortSignal) =>
    new Promise<void>((resolve) => {
      // An abort ends the sleep early by resolving, never by rejecting, so the sleeper has to look
      // at the signal itself.
      if (signal?.aborted) return resolve();
      const wake = () => {
        // Whether time or the abort wakes the sleeper, both registrations are removed. Otherwise
        // `until` would keep choosing a finished sleep.
        this.#sleeps.delete(sleep);
        signal?.removeEventListener('abort', wake);
        resolve();
      };
      const sleep = { at: this.#now + ms, wake };
      this.#sleeps.add(sleep);
      signal?.addEventListener('abort', wake);
    });

  async until(done: () => boolean): Promise<void> {
    for (;;) {
      // Gives pending promises and input or output a turn before each check, so that code woken in
      // the last round can register its next sleep. With sleeps due at 1000 and 5000, the code
      // woken at 1000 may add one for 1500, which then comes before 5000.
      await nextTurnOfTheLoop();
      if (done()) return;
      const [next] = [...this.#sleeps].sort((a, b) => a.at - b.at);
      // Without a sleep, time stands still and the loop goes on, as real file or network work may
      // yet fulfil the condition. If nothing does, only the test's own time limit ends the wait.
      if (!next) continue;
      // Time never runs backwards, even if a sleep was due before the present moment.
      this.#now = Math.max(this.#now, next.at);
      next.wake();
    }
  }
}

type SentEvent = {
  road: 'update' | 'ephemeral' | 'session' | 'local';
  name: string;
  payload: Record<string, unknown>;
};

/**
 * Passing the store of an earlier machine starts a new one on the same records.
 */
export async function startTestMachine({ store = memoryStore(), withLongConversations = false } = {}) {
  const place = await mkdtemp(join(tmpdir(), 'machine-'));
  // Only the parent folder is created here; `end` deletes that parent with everything in it.
  const folder = join(place, 'home');
  const clock = new TestClock();
  const sentEvents: SentEvent[] = [];
  const record = (road: SentEvent['road'], name: string, payload: unknown) =>
    void sentEvents.push({ road, name, payload: payload as SentEvent['payload'] });
  const machine = await startMachineOn({
    store,
    folder,
    clock,
    withLongConversations,
    ownerId: 'owner',
    // Stands in for an upload by packing the bytes, or the file at a path, into a data URL.
    relay: (file, mime) => {
      const bytes = typeof file === 'string' ? readFileSync(file) : file;
      return `data:${mime};base64,${bytes.toString('base64')}`;
    },
    roomsUrl: 'ws://rooms.test',
    vendorUrl: 'http://vendor.test/vendor',
    // Any line that the machine logs raises a test failure at the point of logging.
    log: (line) => expect.fail(line),
    push: {
      update: (body) => record('update', body.t, body),
      ephemeral: (payload) => record('ephemeral', payload.type, payload),
      session: (event, payload) => record('session', event, payload),
      local: (channel, payload) => record('local', channel, payload),
    },
  });

  const call = async <T = Record<string, unknown>>(scope: string, method: string, params = {}) =>
    (await machine.call({ scope, method, params })) as T;
  const onMachine = <T = Record<string, unknown>>(method: string, params = {}) =>
    call<T>(machine.id, method, params);
  const session = async (id: string) =>
    (await onMachine<{ session: SessionView }>('get-session', { id })).session;
  const rows = async (sessionId: string) => {
    const page = await onMachine<{ messages: TranscriptRow[] }>('get-session-messages', {
      sessionId,
      limit: 1000,
    });
    // Turns the page round so that tests read the rows from oldest to newest. A conversation with
    // more than 1000 rows is not returned whole.
    return page.messages.reverse();
  };

  return {
    machine,
    store,
    folder,
    clock,
    sentEvents,
    call,
    onMachine,
    session,
    rows,
    async newSession(params = {}) {
      const { thread } = await onMachine<{ thread: SessionView }>('create-thread', params);
      return thread.id;
    },
    /** The agent's stream items of a conversation, without those that only mark the start and the end of turns. */
    async items(sessionId: string): Promise<StreamItem[]> {
      const framing = ['task_started', 'task_complete', 'context_usage', 'prompt-suggestion'];
      return (await rows(sessionId))
        .filter((row) => row.role === 'assistant')
        .map((row) => JSON.parse(row.text).content.data as StreamItem)
        .filter((item) => !framing.includes(item.type));
    },
    send: (sessionId: string, text: string, id: string = crypto.randomUUID()) =>
      call<{ dispatched: boolean; messages: { id: string }[] }>(sessionId, 'queue-message', { id, text }),
    // The latest "session-alive" event of the session decides. While there is none, the comparison
    // with false fails and the wait goes on.
    idle: (sessionId: string) =>
      clock.until(
        () =>
          sentEvents.findLast(({ name, payload }) => name === 'session-alive' && payload.sid === sessionId)
            ?.payload.thinking === false,
      ),
    /** Waits for an event and returns its payload. */
    async waitForEvent(name: string, test: (payload: SentEvent['payload']) => boolean = () => true) {
      // Searches from the first recorded event, so one that was sent before the call also matches.
      // Use `test` to tell a later event from an earlier one of the same name.
      const find = () => sentEvents.find((event) => event.name === name && test(event.payload));
      await clock.until(() => find() !== undefined);
      return find()?.payload ?? {};
    },
    async end() {
      // The machine closes first, so that it no longer uses the folder while it is being deleted.
      await machine.close();
      await rm(place, { recursive: true, maxRetries: 10 });
    },
  };
}

export type TestMachine = Awaited<ReturnType<typeof startTestMachine>>;
