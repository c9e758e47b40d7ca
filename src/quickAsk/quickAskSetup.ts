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

/** False when there is nothing to set up. A failed registration is passed on. */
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
  // A sign-out removes the app's copy of the token and leaves the phone's: without a copy, that one is another account's.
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

/** The user added the shortcut by which quick ask opens. */
export function markQuickAskSetUp(): void {
  companionStore().set(SET_UP_KEY, '1');
}

export function isQuickAskSetUp(): boolean {
  return companionStore().getString(SET_UP_KEY) === '1';
}
