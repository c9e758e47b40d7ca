/**
 * Tells whoever reads from a machine that it can be asked again, after it was away or this device had no connection. The
 * engine announces it by the machine's id and by those of its conversations.
 */
import { createKeyedListeners, createListeners } from '@/utils/listeners';

/**
 * `isFirstNews`: the app has just started and only now learnt that the machine is there. Answers that it has by then are
 * fresh; only what failed, or may still fail, must be read again.
 */
type MachineReturn = { isFirstNews: boolean };

const byName = createKeyedListeners<string, [MachineReturn]>('machine return');
const byAny = createListeners<[machineIds: ReadonlySet<string>, MachineReturn]>('machine returns');

/** `names` are machines and conversations; whatever else stands among them is never announced. */
export function onMachineReturn(
  names: readonly string[],
  listener: (machineReturn: MachineReturn) => void,
): () => void {
  const stops = [...new Set(names)].map((name) => byName.subscribe(name, listener));
  return () => {
    for (const stop of stops) stop();
  };
}

/** Hears all machines, those that return together in one call, before `onMachineReturn` does. */
export const onAnyMachineReturn = byAny.subscribe;

/** For a cache, so that whoever reads anew gets nothing from before. It must not keep failures. */
export function forgetOnMachineReturn(forget: (machineIds: ReadonlySet<string>) => void): () => void {
  return onAnyMachineReturn((machineIds, { isFirstNews }) => {
    if (!isFirstNews) forget(machineIds);
  });
}

/** Only the engine calls this. */
export function announceMachineReturns(
  machineIds: ReadonlySet<string>,
  sessionIds: readonly string[],
  isFirstNews = false,
): void {
  if (machineIds.size === 0) return;
  byAny.emit(machineIds, { isFirstNews });
  for (const name of [...machineIds, ...sessionIds]) byName.emit(name, { isFirstNews });
}
