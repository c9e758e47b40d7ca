/** Answers what agents ask of this phone. A request can come twice, as an event and from the machine's list. */
import { machineAnswerDeviceTool, machineListPendingDeviceTools } from '@/sync/ops/deviceConnectors';
import { RecentMap } from '@/utils/RecentMap';
import { deviceConnectorId, deviceConnectorName } from './connectorIdentity';
import { getGrantMode } from './grantModes';
import { syncDeviceGrants } from './grants';
import { type DeviceApis, nativeDeviceApis } from './nativeDeviceApis';
import {
  type DeviceToolRequest,
  type DeviceToolResult,
  handleDeviceToolRequest,
  parseDeviceToolRequest,
} from './toolRequest';

const MAX_REMEMBERED = 128;

const running = new Set<string>();
const answered = new RecentMap<string, true>(MAX_REMEMBERED);
/** Results that did not reach the machine. It asks again, and a second run would add a second event to the calendar. */
const undelivered = new RecentMap<string, DeviceToolResult>(MAX_REMEMBERED);

/** False when the request is not for this phone or this machine, or was taken care of already. */
export async function answerDeviceToolRequest(
  machineId: string,
  request: DeviceToolRequest,
  apis: DeviceApis = nativeDeviceApis,
): Promise<boolean> {
  const { requestId, deviceId } = request;
  if (deviceId !== deviceConnectorId()) return false;
  if (request.machineId && request.machineId !== machineId) return false;
  if (running.has(requestId) || answered.peek(requestId)) return false;
  running.add(requestId);
  try {
    const result = undelivered.get(requestId) ?? (await handleDeviceToolRequest(request, apis, getGrantMode));
    undelivered.set(requestId, result);
    await machineAnswerDeviceTool(machineId, { requestId, deviceId, ...result });
    undelivered.delete(requestId);
    answered.set(requestId, true);
    // The user may have just been asked for permission. If this fails, the next return to the app updates the machine.
    await syncDeviceGrants(machineId, deviceConnectorName()).catch(() => {});
    return true;
  } finally {
    running.delete(requestId);
  }
}

/** Answers what waits on the machine, one after another, and gives how many. The first failure ends it. */
export async function drainPendingDeviceToolRequests(
  machineId: string,
  apis: DeviceApis = nativeDeviceApis,
): Promise<number> {
  let count = 0;
  for (const pending of await machineListPendingDeviceTools(machineId, deviceConnectorId())) {
    const request = parseDeviceToolRequest(pending);
    if (request && (await answerDeviceToolRequest(machineId, request, apis))) count += 1;
  }
  return count;
}
