/** Payments whose answers are lost, against the local platform's server, which takes the money. */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AuthTokensSchema, credentialsFromAuthResponse } from '@/auth/credentials';
import { TokenStorage } from '@/auth/tokenStorage';
import { UnansweredChange } from '@/utils/rpcError';
import { startTestPlatform, type TestPlatform } from '../../../local-platform/server/testPlatform';
import type { HostedMachine } from '../machines/hostedMachines';
import { noteAccountChange } from '../server/captureAccount';
import { setServerUrl } from '../server/serverConfig';
import { clearPersistence } from '../settings/persistence';
import { fetchBalanceStatus } from './apiBalance';
import { fetchHostedMachines, purchaseHostedMachine, renewHostedMachine } from './apiHostedMachines';
import { NotAuthenticatedError } from './authedFetch';
import { deleteMachine, extendMachine, growMachineDisk, renewalYuan, rentMachine } from './hostedPayments';

// Waits that go through `pause` end at once, so the tests don't sit through them.
vi.mock('@/utils/pause', () => ({ pause: async () => {} }));

const ORDER = { planId: 'seed', months: 1, sitePrefix: 'my-garden' };
const MINUTE_MS = 60_000;
/**
 * The refusal of a new try while the outcome of an earlier one is unknown.
 */
const OPEN = /^No answer came to your last try/;

let local: TestPlatform;
// The order matters: old records are cleared first, the server must run before its URL is known,
// and the renewal needs the credentials. The money for that renewal is gone before a test reads
// the balance.
beforeEach(async () => {
  clearPersistence();
  local = await startTestPlatform();
  setServerUrl(local.platform.url);
  await TokenStorage.setCredentials(
    credentialsFromAuthResponse(AuthTokensSchema.parse(await local.signIn())),
  );
  // It was suspended, and only a running machine can get more disk.
  await renewHostedMachine('old-orchard', 1);
});
// Some tests leave `fetch` replaced or the clock faked; both are put back here for the next test.
afterEach(async () => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  await local.end();
});

const balance = async () => (await fetchBalanceStatus()).balanceYuan;

/**
 * Returns the machine as the server lists it now. Tests keep such an object to act as a user who
 * still looks at an older state.
 */
async function site(name: string): Promise<HostedMachine> {
  const found = (await fetchHostedMachines()).find(({ sitePrefix }) => sitePrefix === name);
  if (!found) throw new Error(`There is no ${name}`);
  return found;
}

/** Ends the connection of each change, before or after the server has made it. */
function loseAnswers({ made, listToo = false }: { made: boolean; listToo?: boolean }) {
  // Kept before the spy is installed, since calling `globalThis.fetch` inside it would call the
  // spy again.
  const send = globalThis.fetch;
  let isSent = false;
  const lost = vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, request) => {
    const isChange = request?.method === 'POST' || request?.method === 'DELETE';
    // Reads pass until the first change was sent. With `listToo` they fail from then on, so the
    // code can't look up whether the change was made.
    if (!isChange && !(isSent && listToo)) return send(url, request);
    // With `made` the server completes the change and only its response is dropped; without it the
    // request never gets there. The caller sees the same error in both cases.
    if (isChange && made) await send(url, request);
    isSent = true;
    throw new TypeError('Failed to fetch');
  });
  return () => lost.mockRestore();
}

// The payments are functions because `site` needs the server that `beforeEach` starts. Three
// single months would cost 27; 25.65 is 5% less.
test.each([
  ['a machine', () => rentMachine(ORDER, 9), 9, { amountYuan: 9, siteUrl: expect.any(String) }],
  [
    'a renewal',
    async () => extendMachine(await site('old-orchard'), 3),
    25.65,
    { periodEnd: expect.any(String) },
  ],
  ['more disk', async () => growMachineDisk(await site('old-orchard'), 30), 5, { diskGiB: 30 }],
])('%s whose answer is lost is reported as paid', async (_, pay, price, answer) => {
  const before = await balance();
  loseAnswers({ made: true });
  expect(await pay()).toMatchObject(answer);
  // Compared loosely, because prices such as 25.65 are not exact in floating point.
  expect(await balance()).toBeCloseTo(before - price);
});

test('a renewal costs what was named before, if the server tells which plan it is for', async () => {
  const seen = await site('old-orchard');
  const price = await renewalYuan(seen, 3);
  expect(price).toBe(25.65);
  expect(await extendMachine(seen, 3)).toMatchObject({ amountYuan: price });
  // Without a plan there is no price to name, so the result is undefined and not a guess.
  expect(await renewalYuan({ ...seen, planId: null }, 3)).toBeUndefined();
});

test('while the outcome of an order is unknown, no other is sent, whatever its name', async () => {
  const order = { ...ORDER, sitePrefix: 'late-garden' };
  const other = { ...ORDER, sitePrefix: 'other-garden' };
  const before = await balance();
  // The order never reaches the server, but the client can't know that. It therefore holds back
  // every further order, even one for another name, until the outcome shows.
  const restore = loseAnswers({ made: false });
  await expect(rentMachine(order, 9)).rejects.toThrow(UnansweredChange);
  restore();
  await expect(rentMachine(order, 9)).rejects.toThrow(OPEN);
  await expect(rentMachine(other, 9)).rejects.toThrow(OPEN);

  // The server gets to it only now.
  await purchaseHostedMachine(order);
  // Calling the API directly played the late arrival. The site now appears in the list, so the
  // other order is stopped once more to tell the user about it, and a repeat of the first fails
  // because its name is taken. Only one price of 9 has been paid.
  await expect(rentMachine(other, 9)).rejects.toThrow('“late-garden” is one of your sites');
  await expect(rentMachine(order, 9)).rejects.toThrow('already has this name');
  expect(await balance()).toBeCloseTo(before - 9);
});

// An open try blocks the next one only for a time. A clock that was set back puts the try in the
// future, and that must not block payments until the clock catches up.
test.each([
  ['ten minutes later', 10 * MINUTE_MS],
  ['once the clock was set back', -MINUTE_MS],
])('a renewal that never arrived can be paid %s', async (_, laterMs) => {
  const seen = await site('old-orchard');
  const restore = loseAnswers({ made: false });
  await expect(extendMachine(seen, 1)).rejects.toThrow(UnansweredChange);
  restore();
  await expect(extendMachine(seen, 1)).rejects.toThrow(OPEN);
  const before = await balance();
  // Only `Date` is faked: real timers keep running for the exchange with the local server.
  vi.useFakeTimers({ now: Date.now() + laterMs, toFake: ['Date'] });
  expect(await extendMachine(seen, 1)).toMatchObject({ amountYuan: 9 });
  expect(await balance()).toBeCloseTo(before - 9);
});

test('a late renewal stands for the next try, unless the user has seen it', async () => {
  // The server takes the money, but neither its answer nor the list gets through, so the try stays
  // open. The machine is returned as it was before that renewal.
  const tryInVain = async () => {
    const seen = await site('old-orchard');
    const restore = loseAnswers({ made: true, listToo: true });
    await expect(extendMachine(seen, 1)).rejects.toThrow(UnansweredChange);
    restore();
    return seen;
  };
  const before = await balance();
  // The period has moved on since `seen`, and an open try explains it, so the new end is returned
  // without a second payment. The answer has no `amountYuan`.
  const answer = await extendMachine(await tryInVain(), 1);
  expect(answer).toEqual({ periodEnd: (await site('old-orchard')).currentPeriodEnd });
  await tryInVain();
  // This machine was fetched after the second lost renewal, so the user has seen its new end and
  // really wants another month. That makes three payments of 9: two lost ones and this one.
  await extendMachine(await site('old-orchard'), 1);
  expect(await balance()).toBeCloseTo(before - 3 * 9);
});

test('what was paid for in another window is not paid for again unseen', async () => {
  const seen = await site('old-orchard');
  await extendMachine(seen, 1);
  // Still accepted after the renewal, since the disk is the same as in `seen`: each kind of
  // payment looks at what it changes itself.
  await growMachineDisk(seen, 30);
  const before = await balance();
  // No try is open here that could explain the new period, so the change is refused instead of
  // being taken for this payment's result.
  await expect(extendMachine(seen, 1)).rejects.toThrow('has been changed meanwhile');
  await expect(growMachineDisk(seen, 40)).rejects.toThrow('has been changed meanwhile');
  expect(await balance()).toBe(before);
  expect(await extendMachine(await site('old-orchard'), 1)).toMatchObject({ amountYuan: 9 });
});

test('a deleted machine takes no money, and its record stays until the user clears it', async () => {
  const seen = await site('old-orchard');
  const restore = loseAnswers({ made: true, listToo: true });
  await expect(deleteMachine(seen)).rejects.toThrow(UnansweredChange);
  restore();
  // The first deletion was made though its answer was lost. Repeating it with the old state
  // succeeds and leaves the record in the list as `released`.
  await deleteMachine(seen);
  // As from another window, which still shows it running.
  await deleteMachine(seen);
  const released = await site('old-orchard');
  expect(released.status).toBe('released');

  const before = await balance();
  await expect(extendMachine(seen, 1)).rejects.toThrow('has been deleted');
  await expect(growMachineDisk(seen, 90)).rejects.toThrow('has been deleted');
  expect(await balance()).toBe(before);

  const reach = loseAnswers({ made: false });
  const order = { ...ORDER, sitePrefix: released.sitePrefix };
  await expect(rentMachine(order, 9)).rejects.toThrow(UnansweredChange);
  // Deleting a machine that is already shown as released asks for its record to be removed, so
  // here a request is sent and lost. The open order for the same name doesn't stop the next
  // attempt.
  await expect(deleteMachine(released)).rejects.toThrow(UnansweredChange);
  reach();
  await deleteMachine(released);
  await expect(site('old-orchard')).rejects.toThrow('There is no');
  // With the record gone too, a machine missing from the list still counts as deleted.
  await expect(extendMachine(seen, 1)).rejects.toThrow('has been deleted');
});

test('what one account began never reaches the next', async () => {
  const seen = await site('old-orchard');
  const before = await balance();
  const send = globalThis.fetch;
  // The account changes as each request leaves, so the first one of a call still goes out and
  // whatever follows it belongs to another account. The unchanged balance and status show that no
  // payment or deletion got through.
  const sent = vi.spyOn(globalThis, 'fetch').mockImplementation((url, request) => {
    noteAccountChange();
    return send(url, request);
  });
  for (const change of [
    () => rentMachine(ORDER, 9),
    () => extendMachine(seen, 1),
    () => deleteMachine(seen),
  ]) {
    await expect(change()).rejects.toThrow(NotAuthenticatedError);
  }
  sent.mockRestore();
  expect([await balance(), (await site('old-orchard')).status]).toEqual([before, seen.status]);
});
