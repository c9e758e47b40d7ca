/** Gives the phone's own side of quick ask what it needs to ask in the user's name: the server and a token of its own. */
import {
  type CompanionFetch,
  clearCachedDevice,
  ensureCompanionDevice,
  QUICK_ASK_DEVICE_KIND,
  readCachedDevice,
} from '@/companion/companionDevices';
import { type CompanionKV, companionStore } from '@/companion/companionStore';
import { type QuickAskModule, quickAskModule } from '@/platform/quickAsk';
import { authedFetch } from '@/sync/api/authedFetch';
import { getServerUrl } from '@/sync/server/serverConfig';

const DEVICE_NAME = '随手问';
const SET_UP_KEY = 'quick-ask-set-up';

/** Resolves to false when there is nothing to set up. Rejects when the registration fails. */
export async function ensureQuickAskCredential({
  native,
  kv,
  serverUrl,
  fetch,
}: {
  native: QuickAskModule | null;
  kv: CompanionKV;
  serverUrl: string;
  fetch: CompanionFetch;
}): Promise<boolean> {
  if (!native?.configure || !native.isConfigured || !serverUrl) return false;
  const kind = QUICK_ASK_DEVICE_KIND;
  // A sign-out removes the app's copy of the token but not the phone's. Without a copy, the phone's belongs to another
  // account.
  if (readCachedDevice(kv, serverUrl, kind) && (await native.isConfigured(serverUrl))) return true;
  const { token } = await ensureCompanionDevice({ kv, serverUrl, fetch, deviceName: DEVICE_NAME, kind });
  try {
    await native.configure(serverUrl, token);
  } catch (error) {
    clearCachedDevice(kv, kind);
    throw error;
  }
  return true;
}

export function setUpQuickAsk(): Promise<boolean> {
  return ensureQuickAskCredential({
    native: quickAskModule(),
    kv: companionStore(),
    serverUrl: getServerUrl(),
    fetch: authedFetch,
  });
}

/** Call it when the user has added the shortcut that opens quick ask. */
export function markQuickAskSetUp(): void {
  companionStore().set(SET_UP_KEY, '1');
}

export function isQuickAskSetUp(): boolean {
  return companionStore().getString(SET_UP_KEY) === '1';
}
