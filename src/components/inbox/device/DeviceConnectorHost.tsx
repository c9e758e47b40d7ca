/** Offers this phone's abilities to the agents of the chosen machine, and answers their requests. Renders nothing. */
import { useEffect } from 'react';
import { watchAppState } from '@/platform/appState';
import { answerDeviceToolRequest, drainPendingDeviceToolRequests } from '@/sync/inbox/device/answering';
import { DEVICE_CONNECTORS_CAPABILITY } from '@/sync/inbox/device/capabilities';
import { deviceConnectorName } from '@/sync/inbox/device/connectorIdentity';
import { syncDeviceGrants } from '@/sync/inbox/device/grants';
import { parseDeviceToolRequest } from '@/sync/inbox/device/toolRequest';
import { subscribeAppEvent } from '@/sync/machines/appEvents';
import { onMachineReturn } from '@/sync/machines/machineReturns';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useDaemonSupports } from '@/sync/store/machineHooks';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

export function DeviceConnectorHost() {
  const machineId = useWobbaMachineId();
  const isSupported = useDaemonSupports(machineId, DEVICE_CONNECTORS_CAPABILITY);
  useEffect(() => (machineId && isSupported ? serveMachine(machineId) : undefined), [machineId, isSupported]);
  return null;
}

function serveMachine(machineId: string): () => void {
  const catchUp = () => {
    syncDeviceGrants(machineId, deviceConnectorName()).catch(logFailure);
    drainPendingDeviceToolRequests(machineId).catch(logFailure);
  };
  const ends = [
    subscribeAppEvent('norvo:device-tool-request', (detail) => {
      const request = parseDeviceToolRequest(detail);
      if (request) answerDeviceToolRequest(machineId, request).catch(logFailure);
    }),
    watchAppState((isActive) => isActive && catchUp()),
    onMachineReturn([machineId], catchUp),
  ];
  catchUp();
  return () => {
    for (const end of ends) end();
  };
}

/**
 * A failure needs no retry: the machine offers the request again, and the next return of the machine or the app syncs
 * the rest.
 */
function logFailure(error: unknown): void {
  frontendLog(`Device connector: ${errorText(error)}`, 'warn');
}
