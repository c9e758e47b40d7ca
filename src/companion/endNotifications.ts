import { forgetPushToken } from '@/platform/pushToken';
import { revokePushToken } from '@/sync/api/apiPush';
import { authedFetch } from '@/sync/api/authedFetch';
import { getServerUrl } from '@/sync/server/serverConfig';
import { ownDeviceIds } from './companionDevices';
import { revokeCompanionDevice } from './companionDevicesApi';
import { companionStore } from './companionStore';

/**
 * Ends the notifications of the account's agents on this device, at the server and in the phone's system. Call it while
 * signed in.
 */
export async function endNotifications(): Promise<void> {
  const serverUrl = getServerUrl();
  const results = await Promise.allSettled([
    ...ownDeviceIds(companionStore(), serverUrl).map((id) =>
      revokeCompanionDevice(authedFetch, serverUrl, id),
    ),
    revokePushToken(),
    forgetPushToken(),
  ]);
  const failed = results.find(({ status }) => status === 'rejected');
  if (failed?.status === 'rejected') throw failed.reason;
}
