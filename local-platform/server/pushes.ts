/**
 * Pushes events to an account's clients: numbers the persistent ones, and applies the faults that delay, repeat or
 * reorder events.
 */
import { randomUUID } from 'node:crypto';
import type { RecordStore } from '../contract';
import type { StandingFaults } from './faults';

export type Pushes = ReturnType<typeof createPushes>;

type PushedEvent = { userId: string; event: string; payload: unknown };

const SEQUENCE = 'server/update-sequence';

export function createPushes({
  store,
  faults,
  deliver,
}: {
  store: RecordStore;
  faults: Readonly<StandingFaults>;
  deliver: (userId: string, event: string, payload: unknown) => void;
}) {
  let delayed: PushedEvent[] = [];
  let timer: NodeJS.Timeout | undefined;

  const release = () => {
    timer = undefined;
    const events = faults.pushes?.reverse ? delayed.reverse() : delayed;
    delayed = [];
    for (const { userId, event, payload } of events) {
      deliver(userId, event, payload);
      if (faults.pushes?.repeat) deliver(userId, event, payload);
    }
  };

  const send = (userId: string, event: string, payload: unknown) => {
    if (!faults.pushes && delayed.length === 0) return deliver(userId, event, payload);
    // Copied, since the sender may change its record while the event waits.
    delayed.push({ userId, event, payload: structuredClone(payload) });
    timer ??= setTimeout(release, faults.pushes?.delayMs ?? 0);
  };

  return {
    send,

    /** A persistent change of the account. */
    update(userId: string, body: { t: string } & Record<string, unknown>): void {
      const seq = (store.get<number>(SEQUENCE) ?? 0) + 1;
      store.set(SEQUENCE, seq);
      send(userId, 'update', { id: randomUUID(), seq, createdAt: Date.now(), body });
    },

    close(): void {
      clearTimeout(timer);
    },
  };
}
