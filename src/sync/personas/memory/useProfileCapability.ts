/** Whether a machine's memory plugin knows personas. */
import { useEffect } from 'react';
import { create } from 'zustand';
import { startMachinePoll } from '@/sync/machines/machinePoll';
import { firstScreen } from '@/utils/firstScreen';
import { withEntry } from '@/utils/mapEntries';
import { createSharedRuns } from '@/utils/sharedRuns';

export type ProfileCapability = 'unknown' | 'yes' | 'no';

const REFRESH_MS = 300_000;

const useCapabilities = create<ReadonlyMap<string, ProfileCapability>>(() => new Map());

/**
 * Callers with the same machine id share one poll, and its answers reach them through the store.
 */
const learnCapability = createSharedRuns((machineId) => {
  // The final true replaces the state. By default zustand would merge the Map into a plain object,
  // which has no get method.
  const note = (capability: ProfileCapability) =>
    useCapabilities.setState((known) => withEntry(known, machineId, capability), true);
  const ask = async () => {
    // A positive answer is not requested again while the app runs.
    if (useCapabilities.getState().get(machineId) === 'yes') return;
    try {
      await firstScreen();
      const { hasMemoryFeature } = await import('./memoryClient');
      note((await hasMemoryFeature(machineId, 'profile')) ? 'yes' : 'no');
    } catch (error) {
      note('no');
      // Thrown again so that the poll learns of the failure and can retry; the 'no' noted before
      // it doesn't stop later requests.
      throw error;
    }
  };
  return startMachinePoll(machineId, ask, { everyMs: REFRESH_MS }).stop;
});

/** False until the machine has said that it does. */
export function useProfileCapability(
  machineId: string | null | undefined,
  enabled: boolean,
): ProfileCapability {
  // The function returned by learnCapability serves as the effect's cleanup. While disabled, the
  // hook asks nothing but still returns what the store already knows.
  useEffect(() => {
    if (machineId && enabled) return learnCapability(machineId);
  }, [machineId, enabled]);
  return useCapabilities((known) => known.get(machineId ?? '') ?? 'unknown');
}

export function useProfileCapable(machineId: string | null | undefined, enabled: boolean): boolean {
  return useProfileCapability(machineId, enabled) === 'yes';
}
