/** Payments whose answers are lost, against the local platform's server, which takes the money. */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { AuthTokensSchema, credentialsFromAuthResponse } from '@/auth/credentials';
import { TokenStorage } from '@/auth/tokenStorage';
import { startTestPlatform, type TestPlatform } from '../../../local-platform/server/testPlatform';
import { setServerUrl } from '../server/serverConfig';
import { fetchBalanceStatus } from './apiBalance';
import { extendMachine, growMachineDisk, OutcomeUnknownError, rentMachine } from './hostedPayments';

vi.mock('@/utils/pause', () => ({ pause: async () => {} }));

const LOST = new TypeError('Failed to fetch');
const ORDER = { planId: 'seed', months: 1, sitePrefix: 'my-garden' };

let local: TestPlatform;
beforeAll(async () => {
  local = await startTestPlatform();
  setServerUrl(local.platform.url);
  await TokenStorage.setCredentials(
    credentialsFromAuthResponse(AuthTokensSchema.parse(await local.signIn())),
  );
});
afterAll(() => local.end());
afterEach(() => vi.restoreAllMocks());

const balance = async () => (await fetchBalanceStatus()).balanceYuan;

/** Ends the connection of each order, before or after the server has carried it out. */
function breakOrders(when: 'before' | 'after') {
  const send = globalThis.fetch;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, request) => {
    if (request?.method !== 'POST') return send(url, request);
    if (when === 'after') await send(url, request);
    throw LOST;
  });
}

test.each([
  ['a machine', () => rentMachine(ORDER, 9), 9, { amountYuan: 9, siteUrl: expect.any(String) }],
  ['a renewal', () => extendMachine('old-orchard', 3), 25.65, { periodEnd: expect.any(String) }],
  ['more disk', () => growMachineDisk('old-orchard', 30), 5, { diskGiB: 30 }],
])('%s whose answer is lost is reported as paid', async (_, pay, price, answer) => {
  const before = await balance();
  breakOrders('after');
  expect(await pay()).toMatchObject(answer);
  expect(await balance()).toBeCloseTo(before - price);
});

test('an order that never arrived has failed, and without a server its outcome is unknown', async () => {
  const before = await balance();
  const order = { ...ORDER, sitePrefix: 'other-garden' };
  breakOrders('before');
  await expect(rentMachine(order, 9)).rejects.toBe(LOST);
  await expect(extendMachine('old-orchard', 1)).rejects.toBe(LOST);
  expect(await balance()).toBe(before);

  vi.spyOn(globalThis, 'fetch').mockRejectedValue(LOST);
  await expect(rentMachine(order, 9)).rejects.toThrow(OutcomeUnknownError);
});
