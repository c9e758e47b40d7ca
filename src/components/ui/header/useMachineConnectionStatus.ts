/** Reports whether the host on this device responds. Without one, it reports the connection to the server. */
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
  /** The machine id found by the last probe, or null for none; undefined before the first probe has ended. */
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
  // While the app is still starting, a host that doesn't respond counts as connecting.
  const isLost = probedId === null && (isDataReady || machine !== null);
  const status = probedId ? 'connected' : isLost ? 'disconnected' : 'connecting';
  return { status, machineId: localMachineId ?? probedId ?? null, machine };
}
