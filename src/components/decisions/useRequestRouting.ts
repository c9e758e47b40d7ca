import { useEffect } from 'react';
import type { AnswerRouting } from '@/attention/answerTarget';
import { watchWindowFocus } from '@/platform/appState';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { apiSocket } from '@/sync/apiSocket';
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
 * Sets where the requests of agents are listed and how they are answered, and keeps their list fresh: it is read at the
 * start and whenever a machine, the connection or the user comes back, since events of the meantime did not arrive here.
 * Both functions must keep their identity.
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
  useEffect(() => {
    const stops = [watchWindowFocus(() => void refresh()), apiSocket.onReconnected(() => void refresh())];
    return () => {
      for (const stop of stops) stop();
    };
  }, [refresh]);
}
