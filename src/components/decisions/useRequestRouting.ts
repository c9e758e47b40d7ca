import { useEffect } from 'react';
import type { AnswerRouting } from '@/attention/answerTarget';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { enginePort } from '@/sync/store/enginePort';
import { activeMachineIds, useLocalMachineId } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { targetMachineId } from '@/sync/store/targetMachine';
import type { StorageState } from '@/sync/store/types';
import { rememberEach } from '@/utils/remember';

const activeMachines = rememberEach((machines: StorageState['machines']) =>
  activeMachineIds(machines).join(),
);

/**
 * Where the requests of agents are listed, and by which way they are answered. They are listed at once, and anew when a
 * machine comes back, since what was asked meanwhile waits there. Both functions keep their identity.
 */
export function useRequestRouting(
  setRouting: (routing: AnswerRouting) => void,
  refresh: () => Promise<void>,
): void {
  useEffect(() => enginePort.ensureLocalMachineId(), []);
  const machineId = useStorage(targetMachineId);
  const localMachineId = useLocalMachineId();
  useEffect(() => {
    const hasLocalIpc = hasLocalDaemon();
    const listTarget = hasLocalIpc || !machineId ? 'local' : { machineId };
    setRouting({ listTarget, localMachineId, hasLocalIpc });
  }, [machineId, localMachineId, setRouting]);
  const active = useStorage(({ machines }) => activeMachines(machines));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change calls for a new list
  useEffect(() => void refresh(), [machineId, localMachineId, active, refresh]);
}
