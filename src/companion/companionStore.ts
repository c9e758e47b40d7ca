/** The store of the companion devices' tokens and switches. Phones keep it encrypted; a browser can't. */
import { type KeyValueStore, openKeyValueStore } from '@/platform/keyValueStore';
import { secureKey } from '@/platform/secureKey';

export type CompanionKV = Pick<KeyValueStore, 'getString' | 'set' | 'delete'>;

const STORE_ID = 'companion-devices';

/** Opened at each use, since its key can be read only once the phone was unlocked. */
export function companionStore(): CompanionKV {
  return openKeyValueStore(STORE_ID, { encryptionKey: () => secureKey(STORE_ID) });
}
