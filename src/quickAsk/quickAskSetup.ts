/** Gives the phone's own side of quick ask what it needs to ask in the user's name: the server and a token of its own. */
import {
  type CompanionFetch,
  ensureCompanionDevice,
  QUICK_ASK_DEVICE_KIND,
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
  if (await native.isConfigured(serverUrl)) return true;
  const device = { kv, serverUrl, fetch, deviceName: DEVICE_NAME, kind: QUICK_ASK_DEVICE_KIND };
  const { token } = await ensureCompanionDevice(device);
  await native.configure(serverUrl, token);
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
