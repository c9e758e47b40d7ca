/**
 * Notifies everybody who reads from a machine when it can be reached again, after it was away or this device had no
 * connection. The engine announces it by the machine's id and by those of its conversations.
 */
import { createKeyedListeners, createListeners } from '@/utils/listeners';

/**
 * `isInitial`: the app has just started and has only now found the machine. Answers that it already has are fresh; only what
 * failed, or may still fail, must be read again.
 */
type MachineReturn = { isInitial: boolean };

const byName = createKeyedListeners<string, [MachineReturn]>('machine return');
const byServer = createListeners('server return');
const byAny = createListeners<[machineIds: ReadonlySet<string>, MachineReturn]>('machine returns');

/** `names` are ids of machines and conversations. Any other name is never announced. */
export function onMachineReturn(
  names: readonly string[],
  listener: (machineReturn: MachineReturn) => void,
): () => void {
  const stops = [...new Set(names)].map((name) => byName.subscribe(name, listener));
  return () => {
    for (const stop of stops) stop();
  };
}

/**
 * Listens to the return of the connection to the server, the first one included. What has failed can then be read again,
 * whether it comes from a machine or not.
 */
export const onServerReturn = byServer.subscribe;

/** Only the engine calls this. */
export const announceServerReturn = byServer.emit;

/**
 * Listens to the returns of all machines. Those that return together come in one call, before the listeners of
 * `onMachineReturn`.
 */
export const onAnyMachineReturn = byAny.subscribe;

/** For caches, so that a new read gets no answer from before the return. Such a cache must not store failures. */
export function forgetOnMachineReturn(forget: (machineIds: ReadonlySet<string>) => void): () => void {
  return onAnyMachineReturn((machineIds, { isInitial }) => {
    if (!isInitial) forget(machineIds);
  });
}

/** Only the engine calls this. */
export function announceMachineReturns(
  machineIds: ReadonlySet<string>,
  sessionIds: readonly string[],
  isInitial = false,
): void {
  if (machineIds.size === 0) return;
  byAny.emit(machineIds, { isInitial });
  for (const name of [...machineIds, ...sessionIds]) byName.emit(name, { isInitial });
}
