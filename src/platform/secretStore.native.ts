/** Secret texts of this device, in a file whose key lies in the phone's secure storage. */
import { openKeyValueStore } from './keyValueStore';
import type { SecretStore } from './secretStore';
import { secureKey } from './secureKey';

const ID = 'secrets';

/** Opened at each use, since its key can be read only once the phone was unlocked. */
export function openSecretStore(): SecretStore {
  return openKeyValueStore(ID, { encryptionKey: () => secureKey(ID) });
}
