import { openKeyValueStore } from '@/platform/keyValueStore';
import { randomUUID } from '@/utils/randomUUID';

/** A store of its own: signing out clears the default one, and the id outlives the account. */
const STORE_ID = 'client-installation';
const ID_KEY = 'id';

/** The stable id of this installation, or null where the device can't keep one. */
export async function getClientInstallationId(): Promise<string | null> {
  try {
    const store = openKeyValueStore(STORE_ID);
    const stored = store.getString(ID_KEY);
    if (stored) return stored;
    const created = randomUUID();
    store.set(ID_KEY, created);
    return created;
  } catch {
    return null;
  }
}
