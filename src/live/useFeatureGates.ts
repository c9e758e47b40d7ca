/** Which of a daemon's features are open, calls among them. */
import { useDaemonSupports } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { pickFeature } from './featureGates';

/** STAND-IN: the app has no call screens yet, and so offers calls nowhere. */
export function offersLiveCalls(): boolean {
  return false;
}

export function useFeatureEnabled(capability: string, machineId?: string | null): boolean {
  return useStorage((state) => pickFeature(state, capability, machineId));
}

export function useLiveEnabled(machineId: string | null | undefined): boolean {
  return useDaemonSupports(machineId, 'live');
}

/** The machine takes calls for a certain persona, and not only for its default contact. */
export function useLiveWobbaEnabled(machineId: string | null | undefined): boolean {
  return useDaemonSupports(machineId, 'live.wobba.v1');
}
