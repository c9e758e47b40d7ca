/** One request of an agent for the phone: read, permitted by the user, and run. */
import type { DevicePermission } from '@/platform/devicePermission';
import { failureText } from '@/utils/errorText';
import { asJsonObject, isJsonObject } from '@/utils/json';
import {
  ALL_CAPABILITIES,
  type DeviceCapability,
  EXPLAIN_BEFORE_PROMPT,
  isImplemented,
} from './capabilities';
import type { GrantMode } from './grantModes';
import type { DeviceApis } from './nativeDeviceApis';
import type { ToolArguments } from './toolArguments';
import { dispatchOp } from './toolOperations';

export type DeviceToolRequest = {
  requestId: string;
  /** The machine that the answer belongs to, where the request names one. */
  machineId: string | null;
  /** The phone that it is meant for. */
  deviceId: string;
  capability: DeviceCapability;
  op: string;
  args: ToolArguments;
};

export type DeviceToolResult = { ok: true; data: unknown } | { ok: false; error: string };

const MAX_ERROR_CHARS = 500;

/** Null for what can't be answered. */
export function parseDeviceToolRequest(value: unknown): DeviceToolRequest | null {
  if (!isJsonObject(value)) return null;
  const { requestId, machineId, deviceId, op } = value;
  const capability = ALL_CAPABILITIES.find((known) => known === value.capability);
  if (!capability || !isFilled(requestId) || !isFilled(deviceId) || !isFilled(op)) return null;
  return {
    requestId,
    machineId: typeof machineId === 'string' ? machineId : null,
    deviceId,
    capability,
    op,
    args: asJsonObject(value.args),
  };
}

const isFilled = (value: unknown): value is string => typeof value === 'string' && value !== '';

/** Never fails: what went wrong is the answer. */
export async function handleDeviceToolRequest(
  request: DeviceToolRequest,
  apis: DeviceApis,
  getGrantMode: (capability: DeviceCapability) => GrantMode,
): Promise<DeviceToolResult> {
  const { capability } = request;
  if (!isImplemented(capability)) {
    return refuse(`${capability} is not supported on this build of the app yet`);
  }
  try {
    let state = await apis.permission(capability);
    if (state === 'undetermined' && getGrantMode(capability) === 'on-first-use') {
      state = await requestWithExplanation(capability, apis);
    }
    if (state === 'denied') {
      return refuse(`The user has not allowed ${capability} access on the iPhone (Settings > Norvo).`);
    }
    if (state !== 'granted') return refuse(`${capability} access has not been granted on the iPhone.`);
    return { ok: true, data: await dispatchOp(request, apis) };
  } catch (error) {
    return refuse(failureText(error instanceof Error ? error : undefined, 'iPhone request failed'));
  }
}

const refuse = (error: string): DeviceToolResult => ({ ok: false, error: error.slice(0, MAX_ERROR_CHARS) });

/** Asks the user for permission; for some abilities the app first explains itself, and then asks only who agrees. */
export async function requestWithExplanation(
  capability: DeviceCapability,
  apis: DeviceApis,
): Promise<DevicePermission> {
  if (EXPLAIN_BEFORE_PROMPT.includes(capability) && !(await apis.explainBeforePrompt(capability))) {
    return apis.permission(capability);
  }
  return apis.requestPermission(capability);
}
