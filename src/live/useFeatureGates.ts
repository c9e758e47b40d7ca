/** Whether a persona can be called, and by which machine. */
import { useDaemonSupports } from '@/sync/store/machineHooks';

/** STAND-IN: the app has no call screens yet, and so offers calls nowhere. */
export function offersLiveCalls(): boolean {
  return false;
}

export function useLiveEnabled(machineId: string | null | undefined): boolean {
  return useDaemonSupports(machineId, 'live');
}

/** The machine takes calls for a certain persona, and not only for its default contact. */
export function useLiveWobbaEnabled(machineId: string | null | undefined): boolean {
  return useDaemonSupports(machineId, 'live.wobba.v1');
}
