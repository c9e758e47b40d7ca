/** Which machines are to be asked what they are and how they stand. Each question is a call, so it is asked when needed. */
export const MACHINE_RECOVERY_REREAD_MS = 60_000;

/** What the last answered hello of a machine was about. */
export type HelloRead = { metadataVersion: number; readAt: number };

export type MachineToPrime = {
  id: string;
  metadataVersion: number;
  hasHello: boolean;
  hasSnapshot: boolean;
};

export type MachinePriming = { hello: MachineToPrime[]; snapshot: MachineToPrime[] };

/** @param linkRecovered the app may have missed what the machines told meanwhile */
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
    const reread = linkRecovered && (!read || now - read.readAt >= MACHINE_RECOVERY_REREAD_MS);
    if (!hasHello || read?.metadataVersion !== metadataVersion || reread) plan.hello.push(machine);
    if (!hasSnapshot || reread) plan.snapshot.push(machine);
  }
  return plan;
}
