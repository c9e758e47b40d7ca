import { useEffect } from 'react';
import type { AnswerRouting } from '@/attention/answerTarget';
import { watchWindowFocus } from '@/platform/appState';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { onAnyMachineReturn } from '@/sync/machines/machineReturns';
import { enginePort } from '@/sync/store/enginePort';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { targetMachineId } from '@/sync/store/targetMachine';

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
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change calls for a new list
  useEffect(() => void refresh(), [machineId, localMachineId, refresh]);
  useEffect(() => {
    const stops = [watchWindowFocus(() => void refresh()), onAnyMachineReturn(() => void refresh())];
    return () => {
      for (const stop of stops) stop();
    };
  }, [refresh]);
}
