/** Whether the agents' replies reach this phone as notifications: one switch for each server. */
import { type CompanionFetch, type EnsureCompanionDevice, PHONE_DEVICE_KIND } from './companionDevices';
import type { CompanionKV } from './companionStore';

export const REPLY_NOTIFY_FLAG = 'share-reply-notify';

/** This name is the same in every language. */
const PHONE_DEVICE_NAME = 'Norvo 手机通知';
const DEFAULT_LOCALE = 'zh-Hans';

export function enableReplyNotifications(kv: CompanionKV, serverUrl: string): void {
  if (serverUrl) kv.set(flagKey(serverUrl), '1');
}

export function replyNotificationsEnabled(kv: CompanionKV, serverUrl: string): boolean {
  return serverUrl !== '' && kv.getString(flagKey(serverUrl)) === '1';
}

/**
 * Reminds the server that this phone wants the replies, in its language. Resolves to whether the server accepted that;
 * rejects when the phone could not be registered or the server not be reached.
 */
export async function primeReplyNotifications({
  kv,
  serverUrl,
  fetch,
  ensureDevice,
  locale = DEFAULT_LOCALE,
}: {
  kv: CompanionKV;
  serverUrl: string;
  fetch: CompanionFetch;
  ensureDevice: EnsureCompanionDevice;
  locale?: string;
}): Promise<boolean> {
  if (!replyNotificationsEnabled(kv, serverUrl)) return false;
  await ensureDevice({ kv, serverUrl, fetch, deviceName: PHONE_DEVICE_NAME, kind: PHONE_DEVICE_KIND });
  const response = await fetch(`${serverUrl}/v1/companion/wobbas?locale=${encodeURIComponent(locale)}`);
  return response.ok;
}

function flagKey(serverUrl: string): string {
  return `${REPLY_NOTIFY_FLAG}:${serverUrl.replace(/\/$/, '')}`;
}
