/*
 * Signs a user in, registers this phone as a companion device and for push, then ends the
 * notifications twice: first while the server fails, then while it answers that nothing is there.
 * The stubbed global `fetch` records method, path and authorization of each request for the final
 * comparison.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { credentialsOf } from '@/auth/credentials.fixture';
import { TokenStorage } from '@/auth/tokenStorage';
import { registerPushToken } from '@/sync/api/apiPush';
import { setServerUrl } from '@/sync/server/serverConfig';
import { ensureCompanionDevice, PHONE_DEVICE_KIND } from './companionDevices';
import { companionStore } from './companionStore';
import { endNotifications } from './endNotifications';

const SERVER = 'https://one.example';

afterEach(() => {
  vi.unstubAllGlobals();
});

test('both registrations of this phone are revoked, whichever the server refuses first', async () => {
  setServerUrl(SERVER);
  await TokenStorage.setCredentials(credentialsOf('ada'));
  const requests: string[] = [];
  const status = { current: 200 };
  vi.stubGlobal('fetch', async (url: string, { method, headers }: RequestInit) => {
    requests.push(`${method} ${url.slice(SERVER.length)} ${new Headers(headers).get('Authorization')}`);
    return Response.json({ success: true, deviceId: 'd 1', token: 'cmp_1' }, { status: status.current });
  });
  await ensureCompanionDevice({
    kv: companionStore(),
    serverUrl: SERVER,
    deviceName: 'Phone',
    kind: PHONE_DEVICE_KIND,
    fetch: async () => Response.json({ deviceId: 'd 1', token: 'cmp_1' }),
  });
  await registerPushToken('push[1]');
  // Drops the push registration's own request, so that only revocations are compared.
  requests.length = 0;

  status.current = 500;
  await expect(endNotifications()).rejects.toThrow();
  status.current = 404;
  await endNotifications();
  // A failed round must leave both registrations known here, or the second could not repeat the
  // same requests. They carry the account's token, not the device's `cmp_1`.
  const revoked = [
    'DELETE /v1/companion/devices/d%201 Bearer access-ada',
    'DELETE /v1/push-tokens/push%5B1%5D Bearer access-ada',
  ];
  expect(requests).toEqual([...revoked, ...revoked]);
});
