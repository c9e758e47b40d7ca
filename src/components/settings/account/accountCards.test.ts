import { expect, test } from 'vitest';
import { resolveSettingsBalanceYuan } from '@/components/models/quota/yuan';
import { settingsProfileCardModel } from './profileCardModel';
import { type QuotaCardProps, quotaCardModel, quotaTopUpTarget } from './quotaCardModel';

const ACCOUNT: Omit<QuotaCardProps, 'onTopUp'> = {
  signedIn: true,
  billed: true,
  balanceYuan: 12.5,
  totalTopUp: 50,
  totalUsed: 37.5,
};

test.each([
  [-3, '¥-3.00', 'critical'],
  [0, '¥0.00', 'critical'],
  [3.456, '¥3.46', 'low'],
  [5, '¥5.00', 'low'],
  [5.01, '¥5.01', 'normal'],
])('a balance of %d shows as %s, which is %s', (balanceYuan, balanceText, balanceTone) => {
  expect(quotaCardModel({ ...ACCOUNT, balanceYuan })).toMatchObject({ balanceText, balanceTone });
});

test.each<[string, Partial<QuotaCardProps>]>([
  ['signed out', { signedIn: false }],
  ['in an edition without payments', { billed: false }],
  ['of an unknown balance', { balanceYuan: null }],
  ['of a balance that is no amount', { balanceYuan: Number.NaN }],
])('there is no card %s', (_case, change) => {
  expect(quotaCardModel({ ...ACCOUNT, ...change })).toBeNull();
});

test.each([
  [50, 37.5, 'Total added: ¥50.00 · Total used: ¥37.50'],
  [null, 37.5, 'Total used: ¥37.50'],
  [null, null, null],
])('the totals %s and %s read "%s"', (totalTopUp, totalUsed, text) => {
  expect(quotaCardModel({ ...ACCOUNT, totalTopUp, totalUsed })?.detailText).toBe(text);
});

test("the machine's balance takes precedence over the server's, even if it is 0", () => {
  expect(resolveSettingsBalanceYuan({ balance: { amount: 0 } }, 20)).toBe(0);
  expect(resolveSettingsBalanceYuan({ balance: { amount: 'much' } }, 20)).toBe(20);
  expect(resolveSettingsBalanceYuan(null, undefined)).toBeNull();
});

const CLOUD = { signedIn: true, officialHostedCloud: true, consoleLinkAllowed: true, iapRequired: false };

test.each([
  [{}, 'console'],
  [{ officialHostedCloud: false }, 'usage'],
  [{ consoleLinkAllowed: false }, 'usage'],
  [{ signedIn: false }, 'usage'],
  [{ iapRequired: true, officialHostedCloud: false }, 'iap'],
  [{ iapRequired: true, signedIn: false }, 'usage'],
])('with %o, the top-up leads to "%s"', (change, target) => {
  expect(quotaTopUpTarget({ ...CLOUD, ...change })).toBe(target);
});

test.each([
  [{ displayName: ' Ada ' }, 'Ada', null],
  [{ displayName: '  ', bio: ' Gardens ' }, 'ada@norvo.example', 'Gardens'],
  [{ email: '' }, 'Signed in', null],
  [{ signedIn: false }, 'Not signed in', 'Sign in for sync and models'],
])('the profile card of %o', (change, title, subtitle) => {
  const ada = { signedIn: true, displayName: null, email: 'ada@norvo.example', bio: null };
  expect(settingsProfileCardModel({ ...ada, ...change })).toEqual({ title, subtitle });
});
