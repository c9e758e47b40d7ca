/*
 * Checks that a new token is minted and handed to the phone whenever the app has no copy of one,
 * even if the phone is still configured.
 */
import { expect, test, vi } from 'vitest';
import { forgetCompanionDevices } from '@/companion/companionDevices';
import { openKeyValueStore } from '@/platform/keyValueStore';
import { ensureQuickAskCredential } from './quickAskSetup';

const SERVER = 'https://a.test';

test('the phone gets a new token for each account, although it keeps that of the previous one', async () => {
  let minted = 0;
  const fetch = async () => Response.json({ deviceId: 'd', token: `cmp_${++minted}` });
  const configure = vi.fn(async (..._token: [string, string]) => {});
  // Once configured it stays so, even after the devices are forgotten. The third minting therefore
  // follows from the failed call alone, which cleared the cached cmp_2.
  const native = { configure, isConfigured: async () => configure.mock.calls.length > 0 };
  const kv = openKeyValueStore('quick-ask-test');
  const setUp = (serverUrl = SERVER) => ensureQuickAskCredential({ native, kv, serverUrl, fetch });

  expect(await setUp('')).toBe(false);
  expect([await setUp(), await setUp()]).toEqual([true, true]);
  forgetCompanionDevices(kv);
  configure.mockRejectedValueOnce(new Error('locked'));
  await expect(setUp()).rejects.toThrow('locked');
  expect([await setUp(), await setUp()]).toEqual([true, true]);
  expect(configure.mock.calls).toEqual(['cmp_1', 'cmp_2', 'cmp_3'].map((token) => [SERVER, token]));
});
