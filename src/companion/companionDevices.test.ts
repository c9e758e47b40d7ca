/*
 * Exercises device registration, pairing, listing, revoking and the reply switch against a
 * scripted server. `start` gives a test its own store, a fake `fetch` and a helper bound to both.
 * Queued answers are used up in the order of the requests, so moving a call within a test changes
 * what the later ones receive. What was stored is judged by the next call: a new device id means
 * that the server was asked again.
 */
import { expect, test, vi } from 'vitest';
import { openKeyValueStore } from '@/platform/keyValueStore';
import {
  clearCachedDevice,
  ensureCompanionDevice,
  forgetUnpairedDevice,
  PHONE_DEVICE_KIND,
  readCachedDevice,
} from './companionDevices';
import { approvePairingCode, listCompanionDevices, revokeCompanionDevice } from './companionDevicesApi';
import { enableReplyNotifications, primeReplyNotifications } from './replyNotifications';

const SERVER = 'https://one.example';
let stores = 0;

/**
 * Once the queue is empty, request number n mints `d<n>`. The count includes the requests that
 * took a queued answer.
 */
function start(answers: [status: number, body: unknown][] = []) {
  // The running number gives each call a store name of its own, so one test's registrations do not
  // answer for the next.
  const kv = openKeyValueStore(`companions-${stores++}`);
  let minted = 0;
  const fetch = vi.fn(async (_url: string, _request?: RequestInit) => {
    minted += 1;
    const [status, body] = answers.shift() ?? [200, { deviceId: `d${minted}`, token: `cmp_${minted}` }];
    return new Response(JSON.stringify(body), { status });
  });
  const ensure = (serverUrl = SERVER, deviceName = 'Mine', kind?: string) =>
    ensureCompanionDevice({ kv, serverUrl, deviceName, fetch, kind, now: () => 7 });
  const sent = () => fetch.mock.calls.map(([, request]) => JSON.parse(String(request?.body)));
  return { kv, fetch, ensure, sent };
}

test('a device is registered once, and again for another server', async () => {
  const { ensure, fetch } = start();
  const credential = { serverUrl: SERVER, deviceId: 'd1', token: 'cmp_1', createdAt: 7 };
  expect(await ensure()).toEqual(credential);
  expect(await ensure()).toEqual(credential);
  expect(fetch).toHaveBeenCalledTimes(1);
  // Addresses are compared as plain text, so the slash makes this another server. A kind has a
  // single record: `d2` replaces `d1`, and going back to the first address has to mint `d3`.
  expect((await ensure(`${SERVER}/`)).deviceId).toBe('d2');
  expect((await ensure()).deviceId).toBe('d3');
});

test('names are cut, and an empty one is replaced', async () => {
  const { ensure, sent } = start();
  // A matching record would prevent the request, so the three calls differ in kind or server.
  await ensure(SERVER, 'n'.repeat(90));
  await ensure(SERVER, '', 'quick-ask');
  await ensure('https://two.example', '');
  expect(sent()).toEqual([
    { kind: 'apple-watch', name: 'n'.repeat(80) },
    { kind: 'quick-ask', name: 'quick-ask' },
    { kind: 'apple-watch', name: 'Apple Watch' },
  ]);
});

test('a failed registration stores nothing, and an invalid token is refused', async () => {
  const { kv, ensure } = start([
    [500, {}],
    [200, { deviceId: 1 }],
    [200, { deviceId: 'd', token: 'other' }],
  ]);
  await expect(ensure()).rejects.toThrow('companion device mint failed: 500');
  await expect(ensure()).rejects.toThrow('malformed');
  // Minting takes any string as the token, so this one is returned and written. Reading demands
  // the `cmp_` prefix, hence the null below.
  expect((await ensure()).token).toBe('other');
  expect(readCachedDevice(kv, SERVER)).toBeNull();
});

test('a device that was unpaired here can be registered again; unpairing another one changes nothing', async () => {
  const { kv, ensure } = start();
  const kind = PHONE_DEVICE_KIND;
  await ensure(SERVER, 'Phone', kind);
  forgetUnpairedDevice(kv, SERVER, { id: 'another phone', kind });
  expect((await ensure(SERVER, 'Phone', kind)).deviceId).toBe('d1');
  forgetUnpairedDevice(kv, SERVER, { id: 'd1', kind });
  expect((await ensure(SERVER, 'Phone', kind)).deviceId).toBe('d2');
  // Without a kind this clears the watch's record, so the phone's has to survive.
  clearCachedDevice(kv);
  expect(readCachedDevice(kv, SERVER, kind)).not.toBeNull();
});

test('replies are requested only where they are switched on, with or without a slash after the address', async () => {
  const { kv, fetch } = start();
  const prime = (locale?: string) =>
    primeReplyNotifications({ kv, serverUrl: SERVER, fetch, ensureDevice: ensureCompanionDevice, locale });
  expect(await prime()).toBe(false);
  expect(fetch).not.toHaveBeenCalled();

  enableReplyNotifications(kv, `${SERVER}/`);
  expect(await prime()).toBe(true);
  expect(await prime('de&')).toBe(true);
  // The second accepted call finds the phone registered, so `devices` is requested just once.
  expect(fetch.mock.calls.map(([url]) => url.replace(`${SERVER}/v1/companion/`, ''))).toEqual([
    'devices',
    'wobbas?locale=zh-Hans',
    'wobbas?locale=de%26',
  ]);
});

test('a pairing code is sent only when it has six digits, and a refusal says what to do', async () => {
  const { fetch } = start([
    [200, {}],
    [404, {}],
    [500, {}],
  ]);
  const approve = (text: string) => approvePairingCode(fetch, SERVER, text);
  // These are refused before any request, which leaves the queued 200 for the valid code below.
  // The last text has full-width digits, which `[0-9]` does not match.
  for (const text of ['12345', '1234567', '12345a', '１２３４５６'])
    await expect(approve(text)).rejects.toThrow('six digits');
  expect(await approve(' 123\t456 ')).toEqual({ deviceId: '', name: 'Device' });
  expect(fetch.mock.lastCall?.[1]?.body).toBe('{"code":"123456"}');
  await expect(approve('123456')).rejects.toThrow('expired');
  await expect(approve('123456')).rejects.toThrow('500');
});

test('the list leaves out what it can not name, and a device that is gone counts as unpaired', async () => {
  const { fetch } = start([
    [200, { devices: [{ id: 'a' }, { name: 'without an id' }, 'text'] }],
    [200, {}],
    [404, {}],
    [500, {}],
  ]);
  const known = { id: 'a', kind: 'unknown', name: 'Unnamed device', lastSeenAt: null, createdAt: 0 };
  expect(await listCompanionDevices(fetch, SERVER)).toEqual([known]);
  // A body without `devices` is read as an empty list instead of failing.
  expect(await listCompanionDevices(fetch, SERVER)).toEqual([]);
  // Takes the queued 404, which must not reject. The slash in the id is escaped, or it would split
  // the path.
  await revokeCompanionDevice(fetch, SERVER, 'a/b');
  expect(fetch.mock.lastCall?.[0]).toMatch(/a%2Fb$/);
  await expect(revokeCompanionDevice(fetch, SERVER, 'a')).rejects.toThrow('500');
});
