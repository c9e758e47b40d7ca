/** What the user allows agents to do with this phone: read from the system, shown in the app and sent to a machine. */
import { createStore } from 'zustand/vanilla';
import type { DevicePermission } from '@/platform/devicePermission';
import { machineSyncDeviceConnector } from '@/sync/ops/deviceConnectors';
import { ALL_CAPABILITIES, type DeviceCapability, isImplemented } from './capabilities';
import { deviceConnectorId } from './connectorIdentity';
import { type GrantMode, getGrantMode, setGrantMode } from './grantModes';
import { type DeviceApis, nativeDeviceApis } from './nativeDeviceApis';
import { requestWithExplanation } from './toolRequest';

export type DeviceGrant = { capability: DeviceCapability; state: DevicePermission; mode: GrantMode };

type DeviceGrants = {
  /** One for each capability, in their order; empty until they were first read. */
  grants: readonly DeviceGrant[];
  loaded: boolean;
  set(grants: readonly DeviceGrant[]): void;
};

export const deviceGrantsStore = createStore<DeviceGrants>((set) => ({
  grants: [],
  loaded: false,
  set: (grants) => set({ grants, loaded: true }),
}));

export async function buildSyncGrants(
  apis: Pick<DeviceApis, 'permission'>,
  modeOf: (capability: DeviceCapability) => GrantMode,
): Promise<DeviceGrant[]> {
  const grants: DeviceGrant[] = [];
  for (const capability of ALL_CAPABILITIES) {
    const state = isImplemented(capability)
      ? // One that can't be read must not hide the others.
        await apis.permission(capability).catch(() => 'unsupported' as const)
      : 'unsupported';
    grants.push({ capability, state, mode: modeOf(capability) });
  }
  return grants;
}

export async function refreshDeviceGrants(apis: DeviceApis = nativeDeviceApis): Promise<DeviceGrant[]> {
  const grants = await buildSyncGrants(apis, getGrantMode);
  deviceGrantsStore.getState().set(grants);
  return grants;
}

/** Without grants it reads them again. */
export async function syncDeviceGrants(
  machineId: string,
  name: string,
  grants?: readonly DeviceGrant[],
): Promise<void> {
  await machineSyncDeviceConnector(machineId, {
    deviceId: deviceConnectorId(),
    name,
    platform: 'ios',
    grants: grants ?? (await refreshDeviceGrants()),
  });
}

/** The user allows it ahead of its first use. `explained`: the caller has shown the app's own explanation already. */
export async function allowCapability(
  machineId: string,
  name: string,
  capability: DeviceCapability,
  apis: DeviceApis = nativeDeviceApis,
  { explained = false }: { explained?: boolean } = {},
): Promise<DeviceGrant[]> {
  setGrantMode(capability, 'now');
  if (explained) await apis.requestPermission(capability);
  else await requestWithExplanation(capability, apis);
  const grants = await refreshDeviceGrants(apis);
  await syncDeviceGrants(machineId, name, grants);
  return grants;
}
