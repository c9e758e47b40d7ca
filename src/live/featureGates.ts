/** Whether what a daemon offers is open to the account, and if not, why. */
import type { StorageState } from '@/sync/store/types';

export const LIVE_CAPABILITY = 'live';

/** The daemon takes calls for a certain persona, and not only for its default contact. */
export const LIVE_WOBBA_CAPABILITY = 'live.wobba.v1';

export type FeatureBlockReason = 'none' | 'account-not-allowed' | 'daemon-off';

type GateState = Pick<StorageState, 'daemonInfoByMachine' | 'localMachineId' | 'accountFeatures'>;
type MachineId = string | null | undefined;

export function featureEnabledFor(
  daemonInfoByMachine: GateState['daemonInfoByMachine'],
  machineId: MachineId,
  capability: string,
): boolean {
  return !!machineId && !!daemonInfoByMachine.get(machineId)?.capabilities.includes(capability);
}

/**
 * `machineId` defaults to this device's own machine, or to any machine if there is none. The account's switches apply
 * to every machine but this device's own.
 */
export function featureBlockReason(
  { daemonInfoByMachine, localMachineId, accountFeatures }: GateState,
  capability: string,
  machineId?: MachineId,
): FeatureBlockReason {
  const wanted = machineId || localMachineId;
  const candidates = wanted ? [wanted] : [...daemonInfoByMachine.keys()];
  if (!candidates.some((id) => featureEnabledFor(daemonInfoByMachine, id, capability))) return 'daemon-off';
  if (wanted && wanted === localMachineId) return 'none';
  return accountAllows(accountFeatures, capability) ? 'none' : 'account-not-allowed';
}

export function pickFeature(state: GateState, capability: string, machineId?: MachineId): boolean {
  return featureBlockReason(state, capability, machineId) === 'none';
}

/** A feature without a switch is allowed. */
function accountAllows(accountFeatures: GateState['accountFeatures'], capability: string): boolean {
  return !accountFeatures || !Object.hasOwn(accountFeatures, capability) || !!accountFeatures[capability];
}
