/**
 * A computer registers again, under another id, when its data folder or version changes. Lists show it once, with its
 * earlier registrations below.
 */

import { isMachineReachable, type PresentMachine, presenceNow } from '@/sync/machines/machinePresence';
import type { MachineMetadata } from '@/sync/session/machineMetadata';

type Registration = PresentMachine & {
  /** Null if this device can't decrypt it. */
  metadata: Pick<MachineMetadata, 'host' | 'platform' | 'homeDir'> | null;
};

export type MachineIdentityGroup<M> = { primary: M; history: M[] };

/** Returns null for a machine without enough metadata to identify it. */
export function physicalMachineKey({ metadata }: Registration): string | null {
  if (!metadata) return null;
  const marks = [metadata.host, metadata.platform, metadata.homeDir].map((mark) => mark.trim());
  return marks.every(Boolean) ? JSON.stringify(marks) : null;
}

/**
 * Each group takes the position of its first member. It is represented by the registration that is online, or
 * was online last.
 */
export function groupMachineIdentities<M extends Registration>(
  machines: readonly M[],
  localMachineId: string | null,
  now = presenceNow(),
): MachineIdentityGroup<M>[] {
  const groups = new Map<string, M[]>();
  for (const machine of machines) {
    const key = physicalMachineKey(machine) ?? machine.id;
    const group = groups.get(key);
    if (group) group.push(machine);
    else groups.set(key, [machine]);
  }
  const rank = (machine: M) => (isMachineReachable(machine, localMachineId, now) ? 0 : 1);
  return [...groups.values()].flatMap((group) => {
    const [primary, ...history] = group.sort(
      (a, b) => rank(a) - rank(b) || (b.activeAt ?? 0) - (a.activeAt ?? 0),
    );
    return primary ? [{ primary, history }] : [];
  });
}

/** Without an account, only the machine that the app runs on can be managed. */
export function getVisibleSettingsMachines<M extends PresentMachine>(
  machines: readonly M[],
  signedIn: boolean,
  localMachineId: string | null,
): readonly M[] {
  return signedIn || !localMachineId ? machines : machines.filter(({ id }) => id === localMachineId);
}
