/** Buying credit from a practice store; the local platform's server checks what was bought and credits it. */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { AuthTokensSchema, credentialsFromAuthResponse } from '@/auth/credentials';
import { TokenStorage } from '@/auth/tokenStorage';
import { createPracticeStore, type PracticeStore } from '@/components/dev/practiceStore';
import { startTestPlatform, type TestPlatform } from '../../../local-platform/server/testPlatform';
import { balanceNews } from '../account/balanceNews';
import { fetchAppleAccountToken } from '../api/apiAppleIap';
import { fetchBalanceStatus } from '../api/apiBalance';
import { noteAccountChange } from '../server/captureAccount';
import { setServerUrl } from '../server/serverConfig';
import { classifyPurchaseError, TOPUP_TIERS } from './topUp';
import { createTopUpDesk, type TopUpDesk, type TopUpState } from './topUpDesk';
import { topUpMessage } from './topUpMessages';

/**
 * The empty defaults only satisfy the type: the tiers begin with 50 and 100 yuan.
 */
const [FIFTY = '', HUNDRED = ''] = TOPUP_TIERS.map(({ productId }) => productId);
const TRANSACTIONS = '/v1/iap/apple/transactions';

let local: TestPlatform;
let store: PracticeStore;
let desk: TopUpDesk;
let news = 0;
let before: number;

beforeAll(async () => {
  local = await startTestPlatform();
  setServerUrl(local.platform.url);
  // The balance is read before each test, so the server's address and the credentials have to be
  // set by then.
  await TokenStorage.setCredentials(
    credentialsFromAuthResponse(AuthTokensSchema.parse(await local.signIn())),
  );
  // Subscribed once for all the tests; the count starts at 0 again before each of them.
  balanceNews.subscribe(() => {
    news += 1;
  });
});
afterAll(() => local.end());
// Store and desk are new for each test, but the account on the server keeps its credit. Amounts
// are therefore compared with the balance read here, not with fixed sums.
beforeEach(async () => {
  store = createPracticeStore();
  desk = createTopUpDesk(store.appStore);
  before = await balance();
  news = 0;
});
afterEach(() => desk.close());

const balance = async () => (await fetchBalanceStatus()).balanceYuan;
const said = () => {
  const { notice } = desk.state.getState();
  return notice && topUpMessage(notice);
};
/**
 * Looks once by itself too, since the state may be reached before anybody subscribes. The
 * subscription stays, but resolving a promise again has no effect.
 */
const until = (isReached: (state: TopUpState) => boolean) =>
  new Promise<void>((resolve) => {
    const look = () => isReached(desk.state.getState()) && resolve();
    desk.state.subscribe(look);
    look();
  });
/**
 * Needs a notice as well, so it would wait in vain where none is shown.
 */
const settled = () => until(({ buying, notice }) => buying === null && notice !== null);

test('a purchase is credited, finished and reported', async () => {
  await desk.buy(HUNDRED);
  await settled();
  expect(said()).toBe(`¥100.00 credited. Current balance: ¥${(before + 100).toFixed(2)}.`);
  expect(await balance()).toBe(before + 100);
  expect([store.unfinished(), news]).toEqual([0, 1]);
  expect(desk.state.getState().prices.get(HUNDRED)).toBe('¥ 100');
});

// Both calls start before either has ended; a second purchase would make the balance 100 higher
// instead of 50.
test('a second press buys nothing while the first is being settled', async () => {
  await Promise.all([desk.buy(FIFTY), desk.buy(FIFTY)]);
  await settled();
  expect(await balance()).toBe(before + 50);
});

test('what one account has bought is not told to the next', async () => {
  await desk.buy(FIFTY);
  noteAccountChange();
  // Waits for the end of buying alone, because no notice is due after the change of account.
  await until(({ buying }) => buying === null);
  expect(said()).toBeNull();
});

// The second settlement finds the first under the same purchase token and gets its outcome.
// Another submission would be answered as credited already, and the buyer would read that instead.
test('a purchase that the store reports while the recovery finds it counts once, and as new', async () => {
  const purchase = store.sell(FIFTY, await fetchAppleAccountToken());
  await desk.restore();
  store.report(purchase);
  await settled();
  expect(said()).toContain('¥50.00 credited');
  expect(await balance()).toBe(before + 50);
});

test.each([
  ['cancels', null],
  ['asks a parent', 'waiting for approval'],
  ['is offline', 'network error'],
] as const)('when the buyer %s, nothing is credited', async (buyer, words) => {
  store.buyer = buyer;
  await desk.buy(FIFTY);
  await settled();
  // A cancelled purchase does leave a notice, or settled would not resolve, but there are no words
  // for it.
  if (words) expect(said()).toContain(words);
  else expect(said()).toBeNull();
  expect(await balance()).toBe(before);
  expect(desk.state.getState().buying).toBeNull();
});

test('without an account token the purchase does not begin', async () => {
  await local.platform.faults.cause({ answer: { to: '/v1/iap/apple/account-token', status: 500 } });
  await desk.buy(FIFTY);
  expect(said()).toContain('Could not start the purchase');
  // Nothing was sold: the token is needed before the store is asked.
  expect(store.unfinished()).toBe(0);
});

test('after a change of account, nobody pays for the account before', async () => {
  await desk.buy(FIFTY);
  await settled();
  noteAccountChange();
  // Set only after the first purchase, which needs the token itself. If the desk still used the
  // token of the account before, the second purchase would begin in spite of this fault.
  await local.platform.faults.cause({ answer: { to: '/v1/iap/apple/account-token', status: 500 } });
  await desk.buy(FIFTY);
  expect(said()).toContain('Could not start the purchase');
});

// Neither answer is a refusal, so the outcome is a retry: the transaction stays unfinished, and
// its settlement is forgotten so that it can be submitted again.
test.each([429, 500])('after the answer %s of the server, the next visit tries again', async (status) => {
  await local.platform.faults.cause({ answer: { to: TRANSACTIONS, status } });
  await desk.buy(FIFTY);
  await settled();
  expect(said()).toContain('retried automatically');
  expect(store.unfinished()).toBe(1);

  // A new desk over the same store stands for the next visit. It replaces the variable, so that
  // afterEach closes this one.
  desk.close();
  desk = createTopUpDesk(store.appStore);
  desk.open();
  await settled();
  expect(said()).toContain('¥50.00 credited');
  expect(store.unfinished()).toBe(0);
});

// The credit is stored, but finishPending keeps the settlement from counting as over. The restore
// therefore submits the transaction again, and the server reports the earlier credit instead of
// adding 50 once more.
test('credit whose transaction could not be finished is not added twice', async () => {
  store.finishes = false;
  await desk.buy(FIFTY);
  await settled();
  expect(said()).toContain('Confirming the App Store transaction will be retried');
  store.finishes = true;
  await desk.restore();
  expect(said()).toContain('already credited');
  expect(store.unfinished()).toBe(0);
  expect(await balance()).toBe(before + 50);
});

// Only final refusals finish a transaction. The first purchase stays in the store for its own
// account; the revoked one is finished, which brings the count from 2 back to 1.
test('a purchase of another account waits for it, and one that was revoked is over', async () => {
  store.sell(FIFTY, 'somebody else');
  await desk.restore();
  expect(said()).toContain('belongs to another account');
  expect(store.unfinished()).toBe(1);

  store.sell(FIFTY, await fetchAppleAccountToken(), { revocationDate: 1 });
  await desk.restore();
  expect(said()).toBe('The credit could not be verified: The transaction was refused: revoked');
  expect(store.unfinished()).toBe(1);
  expect(news).toBe(0);
});

// Its product id is not among the tiers, so it is neither submitted nor finished, and the store
// still holds it.
test('purchases of other products are left alone', async () => {
  const other = store.sell('app.norvo.hat', '');
  store.report(other);
  await desk.restore();
  expect(said()).toBe('No pending purchases to restore');
  expect(store.unfinished()).toBe(1);
});

test('a visit that settles nothing shows no notice, and an unreachable store is reported only on request', async () => {
  // Replaced on the object that the desk was given in beforeEach, so it reaches the desk that
  // exists already.
  store.appStore.purchases = async () => {
    throw new Error('away');
  };
  desk.open();
  await desk.restore();
  expect(said()).toContain('network error');
});

// The last code is also the name of an inherited object property; looked up in a map it finds
// nothing and falls back to "failed".
test.each([
  ['deferred-payment', 'pending'],
  ['service-timeout', 'network'],
  ['sku-not-found', 'unavailable'],
  ['constructor', 'failed'],
])('the store error "%s" is of the class "%s"', (code, errorClass) => {
  expect(classifyPurchaseError(code)).toBe(errorClass);
});
