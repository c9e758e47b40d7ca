/** What the choice between the local daemon and the relay needs to know of this device and the store. */
import { hasLocalDaemon } from '@/platform/localDaemon';
import type { DaemonTransportHost } from '../daemonTransport';
import { classifyGetSessionPayload } from '../sessionExistence';
import { getLocalHostInfo, localRpc } from './localHost';
import { normalizeSessionRpcId } from './rpcAnswers';
import { storedSessionMachineId } from './sessionMachine';

const PROBES = { found: 'present', notFound: 'absent', unknown: 'unknown' } as const;

export const transportHost: DaemonTransportHost = {
  hasLocalDaemon,
  localMachineId: async (waitMs) => (await getLocalHostInfo({ waitMs }))?.machineId ?? null,
  sessionMachineId: storedSessionMachineId,
  probeLocalSession: async (machineId, sessionId) => {
    const { sessionId: id } = normalizeSessionRpcId(sessionId);
    return PROBES[
      classifyGetSessionPayload(machineId, await localRpc(machineId, 'get-session', { id })).kind
    ];
  },
};
