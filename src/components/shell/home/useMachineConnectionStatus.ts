/** Whether the host on this device answers. Where there is none, the connection to the server stands for it. */
import { useEffect, useState } from 'react';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { getLocalHostInfo } from '@/sync/socket/localHost';
import { useLocalMachineId, useMachine } from '@/sync/store/machineHooks';
import { useIsDataReady, useSocketStatus } from '@/sync/store/settingsHooks';
import type { Machine } from '@/sync/store/types';

const PROBE_EVERY_MS = 5_000;
const PROBE_WAIT_MS = 1_000;

export type MachineConnectionStatus = {
  status: 'connected' | 'connecting' | 'disconnected' | 'error';
  machineId: string | null;
  machine: Machine | null;
};

export function shouldShowMachineConnectionStatus(): boolean {
  return hasLocalDaemon();
}

export function useMachineConnectionStatus(): MachineConnectionStatus {
  const socket = useSocketStatus();
  const isDataReady = useIsDataReady();
  const localMachineId = useLocalMachineId();
  const machine = useMachine(localMachineId);
  /** The id that the last probe found, null for none; undefined before the first has ended. */
  const [probedId, setProbedId] = useState<string | null>();

  useEffect(() => {
    if (!hasLocalDaemon()) return;
    const probe = async () => {
      const info = await getLocalHostInfo({ waitMs: PROBE_WAIT_MS, forceRefresh: true }).catch(() => null);
      setProbedId(info?.machineId || null);
    };
    void probe();
    const timer = setInterval(probe, PROBE_EVERY_MS);
    return () => clearInterval(timer);
  }, []);

  if (!hasLocalDaemon()) return { status: socket.status, machineId: null, machine: null };
  // While the app still starts, a host that does not answer is not late yet.
  const isLost = probedId === null && (isDataReady || machine !== null);
  const status = probedId ? 'connected' : isLost ? 'disconnected' : 'connecting';
  return { status, machineId: localMachineId ?? probedId ?? null, machine };
}
