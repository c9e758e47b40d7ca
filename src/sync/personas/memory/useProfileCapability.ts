/** Whether a machine's memory plugin knows personas. Machines that do are remembered while the app runs. */
import { useEffect, useState } from 'react';
import { hasMemoryFeature } from './memoryClient';

export type ProfileCapability = 'unknown' | 'yes' | 'no';

const capableMachines = new Set<string>();

export function useProfileCapability(
  machineId: string | null | undefined,
  enabled: boolean,
): ProfileCapability {
  const [capability, setCapability] = useState<ProfileCapability>(() =>
    machineId && capableMachines.has(machineId) ? 'yes' : 'unknown',
  );
  useEffect(() => {
    if (!machineId || !enabled) return;
    let isOver = false;
    const ask = async () => {
      if (!capableMachines.has(machineId) && (await hasMemoryFeature(machineId, 'profile'))) {
        capableMachines.add(machineId);
      }
      if (!isOver) setCapability(capableMachines.has(machineId) ? 'yes' : 'no');
    };
    void ask();
    return () => {
      isOver = true;
    };
  }, [machineId, enabled]);
  return capability;
}

export function useProfileCapable(machineId: string | null | undefined, enabled: boolean): boolean {
  return useProfileCapability(machineId, enabled) === 'yes';
}
