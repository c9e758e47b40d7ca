import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  expiryStageLabel,
  type HostedMachine,
  HostedMachineSchema,
  siteAccessLabel,
  siteDisplayName,
} from '@/sync/machines/hostedMachines';
import { HostPlanSchema } from '@/sync/machines/hostedPlans';
import { agentLine, hostedRowActions, readDiskTarget } from './hostedMachineTexts';
import { purchaseFigures } from './hostedPurchase';
import { describeRegionPlatformSupport } from './regionSupport';
import { followInvocation } from './useSiteMaintenance';

const NOW = Date.UTC(2030, 0, 10);
const DAY_MS = 86_400_000;

beforeEach(() => {
  vi.useFakeTimers({ now: NOW });
});
afterEach(() => {
  vi.useRealTimers();
});

const site = (fields: Partial<HostedMachine> = {}): HostedMachine =>
  HostedMachineSchema.parse({ id: 's', status: 'active', sitePrefix: 'garden', ...fields });

test.each([
  [{ currentPeriodEnd: NOW + 7.1 * DAY_MS }, 'Expires in 8 days', 'ok'],
  [{ currentPeriodEnd: NOW + 7 * DAY_MS }, 'Expires in 7 days', 'warn'],
  [{ currentPeriodEnd: NOW - 0.9 * DAY_MS }, 'Expires today', 'warn'],
  [{ currentPeriodEnd: NOW - DAY_MS }, 'Expired', 'danger'],
  [{ status: 'suspended' }, 'Suspended · renew to restore', 'danger'],
  [{ currentPeriodEnd: null }, 'Running', 'ok'],
] as const)('%o is at the stage “%s”', (fields, label, tone) => {
  expect(expiryStageLabel(site(fields))).toEqual({ label, tone });
});

test.each([
  [{ siteUrl: 'https://a.example:81/b/' }, 'a.example:81/b', 'https://a.example:81/b/'],
  [{ siteUrl: 'https://a.example/', publicIp: '1.2.3.4' }, 'a.example', '1.2.3.4'],
  [{ siteUrl: '', publicIp: '1.2.3.4' }, 'garden', 'Inside the cluster only'],
  [{ siteUrl: 'nowhere' }, 'garden', 'nowhere'],
])('%o is named %s', (fields, name, access) => {
  expect([siteDisplayName(site(fields)), siteAccessLabel(site(fields))]).toEqual([name, access]);
});

test('a longer term has a discount, and a price above the balance is refused', () => {
  const plan = HostPlanSchema.parse({
    planId: 'p',
    cpu: 1,
    memGiB: 1,
    diskGiB: 1,
    priceYuanPerMonth: 39,
    termDiscounts: { 3: 0.95, 12: 0.8 },
  });
  const figures = (months: number, balance: number | null) =>
    purchaseFigures(plan, { months, balance, billed: true });
  expect(figures(3, 100)).toEqual({
    total: 111.15,
    list: 117,
    saving: 5.85,
    balanceAfter: -11.15,
    insufficient: true,
  });
  expect(figures(12, null)).toMatchObject({ total: 374.4, saving: 93.6, insufficient: false });
  expect(figures(6, 234)).toMatchObject({ total: 234, saving: 0, insufficient: false });
});

test('each status offers the actions that help', () => {
  const offered = (fields: Partial<HostedMachine>, billed = true) =>
    hostedRowActions(site(fields), { billed, purchaseAllowed: true }).join(' ');
  expect(offered({ status: 'provisioning' })).toBe('check');
  expect(offered({ status: 'released' })).toBe('clear');
  expect(offered({ status: 'suspended', appStartCommand: 'node' })).toBe('renew auto-renew delete');
  expect(offered({ appStartCommand: 'node' }, false)).toBe('relink expand remove-backend delete');
  const updating = { agentBound: true, latestUpdate: { status: 'downloading', progress: 40 } };
  expect(offered(updating, false)).toBe('upgrade expand delete');
  expect(agentLine(site(updating))).toMatch(/ 40%$/);
  const updated = { agentBound: true, latestUpdate: { status: 'succeeded', progress: 100 } };
  expect(agentLine(site(updated))).not.toContain('%');
});

test.each([
  [null, undefined],
  ['', undefined],
  [' 40.5 ', 40.5],
  ['40', null],
  ['much', null],
  ['1e2', null],
])('a disk of 40 GiB can only be enlarged: the input %j gives %j', (typed, target) => {
  expect(readDiskTarget(typed, 40)).toBe(target);
});

test('platforms that only some regions reach are listed with those regions', () => {
  const region = (regionId: string, platforms?: string[]) => ({
    regionId,
    label: '',
    tagline: '',
    platforms,
  });
  const titles = new Map([['mail', 'Mail']]);
  const regions = [region('a', ['mail', 'x', 'y']), region('b', ['mail'])];
  expect(describeRegionPlatformSupport(regions, titles)).toEqual({
    universal: ['Mail'],
    restricted: [{ platforms: ['x', 'y'], regions: ['a'] }],
  });
  expect(describeRegionPlatformSupport([...regions, region('c')], titles)).toBeNull();
});

test('a command is polled until it ends, at most twenty times', async () => {
  const answer = (state: 'running' | 'succeeded') => ({
    state,
    exitCode: null,
    output: '',
    errorMessage: null,
    startedAt: null,
    finishedAt: null,
  });
  const { signal } = new AbortController();
  const atOnce = async () => {};
  const ask = vi.fn(async () => answer('running'));
  ask.mockRejectedValueOnce(new Error('offline'));
  const shown = vi.fn();
  await followInvocation(ask, shown, signal, atOnce);
  expect([ask.mock.calls.length, shown.mock.calls.length]).toEqual([20, 19]);

  ask.mockResolvedValueOnce(answer('succeeded'));
  await followInvocation(ask, shown, signal, atOnce);
  expect(ask).toHaveBeenCalledTimes(21);
});
