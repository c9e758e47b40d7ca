/** How machines know this phone. */
import { givenDeviceName } from '@/platform/deviceName';
import { openKeyValueStore } from '@/platform/keyValueStore';
import { randomUUID } from '@/utils/randomUUID';

const store = openKeyValueStore('device-connectors');
const ID_KEY = 'device-id.v1';

/** Stays the same for as long as the app is installed. */
export function deviceConnectorId(): string {
  const known = store.getString(ID_KEY);
  if (known) return known;
  const id = randomUUID();
  store.set(ID_KEY, id);
  return id;
}

export function deviceConnectorName(): string {
  return givenDeviceName() ?? 'iPhone';
}
