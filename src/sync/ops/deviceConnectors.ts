/** How a phone offers its abilities to the agents of a machine, and answers what they ask for. */
import { asJsonObject } from '@/utils/json';
import type { RpcParams } from '../socket/localHost';
import { askMachine, throwIfRefused } from './envelope';

export type DeviceConnector = {
  deviceId: string;
  name: string;
  platform: 'ios';
  grants: readonly { capability: string; state: string; mode: string }[];
};

export type DeviceToolAnswer = { requestId: string; deviceId: string } & (
  | { ok: true; data: unknown }
  | { ok: false; error: string }
);

export async function machineSyncDeviceConnector(machineId: string, device: DeviceConnector): Promise<void> {
  await ask(machineId, 'device-connector-sync', device);
}

/** The requests that wait for this phone, as they came. */
export async function machineListPendingDeviceTools(machineId: string, deviceId: string): Promise<unknown[]> {
  const { requests } = await ask(machineId, 'device-tool-pending', { deviceId });
  return Array.isArray(requests) ? requests : [];
}

export async function machineAnswerDeviceTool(machineId: string, answer: DeviceToolAnswer): Promise<void> {
  await ask(machineId, 'device-tool-result', answer);
}

/** Some machines answer with the bare data. */
async function ask(machineId: string, method: string, params: RpcParams): Promise<Record<string, unknown>> {
  const answer = throwIfRefused(await askMachine(machineId, method, params), `${method} failed`);
  return answer.success ? asJsonObject(answer.data) : answer;
}
