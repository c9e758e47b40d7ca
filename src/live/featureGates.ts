/** Whether what a daemon offers is open to the account. */
import type { StorageState } from '@/sync/store/types';

type GateState = Pick<StorageState, 'daemonInfoByMachine' | 'localMachineId' | 'accountFeatures'>;

/**
 * Without a machine, this device's own is meant, and without that one any machine. The account's switches hold for
 * every machine but this device's own.
 */
export function pickFeature(
  { daemonInfoByMachine, localMachineId, accountFeatures }: GateState,
  capability: string,
  machineId?: string | null,
): boolean {
  const wanted = machineId || localMachineId;
  const daemons = wanted ? [daemonInfoByMachine.get(wanted)] : [...daemonInfoByMachine.values()];
  const isOffered = daemons.some((daemon) => daemon?.capabilities.includes(capability));
  if (!isOffered || (wanted && wanted === localMachineId)) return isOffered;
  return !accountFeatures || !Object.hasOwn(accountFeatures, capability) || !!accountFeatures[capability];
}
