/** For each of the phone's abilities: whether the user allowed it ahead of its first use. */
import { openKeyValueStore } from '@/platform/keyValueStore';
import type { DeviceCapability } from './capabilities';

/** With "on-first-use" the user is asked when an agent first needs it. */
export type GrantMode = 'now' | 'on-first-use';

const store = openKeyValueStore('device-connectors');
const keyOf = (capability: DeviceCapability) => `mode.v1:${capability}`;

export function getGrantMode(capability: DeviceCapability): GrantMode {
  return store.getString(keyOf(capability)) === 'now' ? 'now' : 'on-first-use';
}

export function setGrantMode(capability: DeviceCapability, mode: GrantMode): void {
  store.set(keyOf(capability), mode);
}
