/** Decides which machines to send a hello, and from which to fetch a snapshot. Both are calls, made only when needed. */
import { elapsedSince } from '@/utils/clock';

export const MACHINE_RECOVERY_REREAD_MS = 60_000;

/** The last answered hello of a machine. */
export type HelloRead = { metadataVersion: number; readAt: number };

export type MachineToPrime = {
  id: string;
  metadataVersion: number;
  hasHello: boolean;
  hasSnapshot: boolean;
};

export type MachinePriming = { hello: MachineToPrime[]; snapshot: MachineToPrime[] };

/** @param linkRecovered the app may have missed events of the machines */
export function planMachinePriming(
  machines: readonly MachineToPrime[],
  hellos: ReadonlyMap<string, HelloRead>,
  linkRecovered: boolean,
  now = Date.now(),
): MachinePriming {
  const plan: MachinePriming = { hello: [], snapshot: [] };
  for (const machine of machines) {
    const { metadataVersion, hasHello, hasSnapshot } = machine;
    const read = hellos.get(machine.id);
    const reread = linkRecovered && (!read || elapsedSince(read.readAt, now) >= MACHINE_RECOVERY_REREAD_MS);
    if (!hasHello || read?.metadataVersion !== metadataVersion || reread) plan.hello.push(machine);
    if (!hasSnapshot || reread) plan.snapshot.push(machine);
  }
  return plan;
}
