/**
 * The windows of the app that are open in this browser. Each holds a lock of its own, which goes with the window, however
 * that ends. Phones have no such locks, and one window.
 */
import { createKeyQueue } from '@/utils/keyQueue';
import { randomUUID } from '@/utils/randomUUID';

const PREFIX = 'window/';
const locks = typeof navigator === 'undefined' ? undefined : navigator.locks;
const turns = createKeyQueue();

/** A new id after each reload. */
export const THIS_WINDOW = randomUUID();

void locks?.request(PREFIX + THIS_WINDOW, () => new Promise(() => {}));

export async function openWindows(): Promise<ReadonlySet<string>> {
  const { held = [] } = (await locks?.query()) ?? {};
  const names = held.flatMap(({ name = '' }) => (name.startsWith(PREFIX) ? name.slice(PREFIX.length) : []));
  return new Set([THIS_WINDOW, ...names]);
}

/** Runs the task while no other window runs one of this name. */
export async function inTurnOfWindows(name: string, task: () => Promise<void>): Promise<void> {
  await (locks ? locks.request(name, task) : turns.run(name, task));
}
