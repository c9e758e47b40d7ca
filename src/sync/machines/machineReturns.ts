/**
 * Tells whoever reads from a machine that it can be asked again, after it was away or this device had no connection. The
 * engine announces it by the machine's id and by those of its conversations.
 */
import { createKeyedListeners, createListeners } from '@/utils/listeners';

const byName = createKeyedListeners<string>('machine return');
const byAny = createListeners<[machineIds: ReadonlySet<string>]>('machine returns');

/** `names` are machines and conversations; whatever else stands among them is never announced. */
export function onMachineReturn(names: readonly string[], listener: () => void): () => void {
  const stops = [...new Set(names)].map((name) => byName.subscribe(name, listener));
  return () => {
    for (const stop of stops) stop();
  };
}

/**
 * Hears all machines, those that return together in one call, before `onMachineReturn` does: a cache forgets here what it
 * kept of them, so that nobody reads it again.
 */
export const onAnyMachineReturn = byAny.subscribe;

/** Only the engine calls this. */
export function announceMachineReturns(machineIds: ReadonlySet<string>, sessionIds: readonly string[]): void {
  if (machineIds.size === 0) return;
  byAny.emit(machineIds);
  for (const name of [...machineIds, ...sessionIds]) byName.emit(name);
}
