import { expect, test, vi } from 'vitest';
import { openKeyValueStore } from '@/platform/keyValueStore';
import { ensureQuickAskCredential } from './quickAskSetup';

test.each([
  ['a phone that has a token', { held: true, serverUrl: 'https://a.test' }, true, []],
  ['a new one', { held: false, serverUrl: 'https://a.test' }, true, ['https://a.test', 'cmp_1']],
  ['no server', { held: false, serverUrl: '' }, false, []],
])('%s', async (_name, { held, serverUrl }, isSetUp, configured) => {
  const configure = vi.fn(async (..._token: [string, string]) => {});
  const fetch = vi.fn(async () => Response.json({ deviceId: 'd', token: 'cmp_1' }));
  const native = { configure, isConfigured: async () => held };
  const kv = openKeyValueStore('quick-ask-test');
  expect(await ensureQuickAskCredential({ native, kv, serverUrl, fetch })).toBe(isSetUp);
  expect(configure.mock.calls.flat()).toEqual(configured);
  expect(fetch).toHaveBeenCalledTimes(configured.length > 0 ? 1 : 0);
});
