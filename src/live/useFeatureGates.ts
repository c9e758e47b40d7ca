/** The gates of a daemon's features, calls among them, as they stand now. */
import { useStorage } from '@/sync/store/storage';
import {
  type FeatureBlockReason,
  featureBlockReason,
  featureEnabledFor,
  LIVE_CAPABILITY,
  LIVE_WOBBA_CAPABILITY,
  pickFeature,
} from './featureGates';

type MachineId = string | null | undefined;

export function useFeatureEnabled(capability: string, machineId?: MachineId): boolean {
  return useStorage((state) => pickFeature(state, capability, machineId));
}

export function useFeatureBlockReason(capability: string, machineId?: MachineId): FeatureBlockReason {
  return useStorage((state) => featureBlockReason(state, capability, machineId));
}

export const useLiveEnabled = (machineId?: MachineId): boolean =>
  useFeatureEnabled(LIVE_CAPABILITY, machineId);

/** The account has no switch for this one. */
export function useLiveWobbaEnabled(machineId?: MachineId): boolean {
  return useStorage(({ daemonInfoByMachine, localMachineId }) =>
    featureEnabledFor(daemonInfoByMachine, machineId || localMachineId, LIVE_WOBBA_CAPABILITY),
  );
}
