/** Renting machines against the local platform's server, which takes the money. */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AuthTokensSchema, credentialsFromAuthResponse } from '@/auth/credentials';
import { TokenStorage } from '@/auth/tokenStorage';
import { UnansweredChange } from '@/utils/rpcError';
import { startTestPlatform, type TestPlatform } from '../../../local-platform/server/testPlatform';
import { setServerUrl } from '../server/serverConfig';
import { fetchBalanceStatus } from './apiBalance';
import {
  checkPrefixAvailable,
  deleteHostedMachine,
  fetchHostedMachines,
  fetchHostPlans,
  finalizeHostedMachine,
  purchaseHostedMachine,
  renewHostedMachine,
} from './apiHostedMachines';

let local: TestPlatform;

beforeEach(async () => {
  local = await startTestPlatform();
  setServerUrl(local.platform.url);
  await TokenStorage.setCredentials(
    credentialsFromAuthResponse(AuthTokensSchema.parse(await local.signIn())),
  );
});

// Real timers return before the platform ends, and the hook hands on the result of `end` so that a
// promise is awaited.
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  return local.end();
});

/**
 * Names no region, so a purchase with it takes the client's fallback.
 */
const order = { planId: 'seed', months: 1, sitePrefix: 'my-garden' };
const balance = async () => (await fetchBalanceStatus()).balanceYuan;

test('a purchase that fails is not sent again', async () => {
  const before = await balance();
  // A repeated request that got through would be charged, which the balance would show.
  await local.platform.faults.cause({ answer: { to: '/v1/hosted-machines', status: 500 } });
  await expect(purchaseHostedMachine(order)).rejects.toThrow(UnansweredChange);
  expect(await balance()).toBe(before);
});

test('the answer to a payment may take two minutes', async () => {
  vi.useFakeTimers();
  // The answer comes after 115 seconds, just under the 120 that a payment is allowed. The fake
  // clock must be in place before the request, or the test would really wait that long.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, 115_000));
    return Response.json({ amountYuan: 9 });
  });
  // Not awaited here, because the answer can only arrive once the clock has been moved on.
  const paid = renewHostedMachine('old-orchard', 1);
  await vi.advanceTimersByTimeAsync(115_000);
  expect(await paid).toMatchObject({ amountYuan: 9 });
});

test("a refusal comes in the server's words", async () => {
  await expect(purchaseHostedMachine({ ...order, sitePrefix: 'old-orchard' })).rejects.toMatchObject({
    message: 'This name is taken.',
    code: 'PrefixUnavailable',
    status: 409,
  });
  // Unless encoded, the ampersand would end the parameter, and the server would be asked about the
  // prefix "a" alone.
  expect(await checkPrefixAvailable('a&b c')).toMatchObject({ available: false });
  expect(await checkPrefixAvailable('a-b')).toEqual({ available: true, reason: null });
});

test('a machine is paid from the balance, in the region that stands in for none', async () => {
  const before = await balance();
  expect(await fetchHostPlans()).toMatchObject([{ planId: 'seed' }, { planId: 'tree', trafficGiB: null }]);
  const bought = await purchaseHostedMachine(order);
  expect(bought).toMatchObject({ amountYuan: 9, balanceAfter: before - 9 });
  // The arrays must have the same length, so the purchase has added exactly one machine to the
  // list.
  expect(await fetchHostedMachines()).toMatchObject([
    { id: 'old-orchard' },
    { id: bought.hostedMachineId, status: 'provisioning', regionId: 'ap-guangzhou', agentBound: false },
  ]);
  // The machine is still provisioning, so finalizing is refused with a code that callers can tell
  // from other failures.
  await expect(finalizeHostedMachine(bought.hostedMachineId)).rejects.toMatchObject({ code: 'NotReady' });
});

test('a renewal brings a suspended site back; deleting it leaves a record, which can be cleared', async () => {
  const id = 'old-orchard';
  // Fetches the list anew on each call, so every expectation sees the server's present state, and
  // undefined means that the record is gone.
  const site = async () => (await fetchHostedMachines()).find((machine) => machine.id === id);
  expect(await renewHostedMachine(id, 3)).toMatchObject({ amountYuan: 25.65 });
  expect(await site()).toMatchObject({ status: 'active', agentBound: true });
  await deleteHostedMachine(id);
  expect(await site()).toMatchObject({ status: 'released', machineId: null });
  // The same call has a second meaning now: the first one released the machine and cleared its
  // machineId, this one removes the released record.
  await deleteHostedMachine(id);
  expect(await site()).toBeUndefined();
});
