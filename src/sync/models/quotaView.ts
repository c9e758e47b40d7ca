/** What a model picker shows of a source's quota: its limits in rows, a summary of them, or a balance. */
import { z } from 'zod';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';
import { lenient, listOf, optionalNumber, optionalText } from '@/utils/lenient';
import type { LlmProfile } from './llmProfile';
import type { BalanceNumbers, ModelSource, ModelSourcesData } from './modelSources';
import {
  MODEL_WINDOWS,
  type QuotaRow,
  type QuotaSummary,
  summaryOf,
  windowLengthMins,
  windowNames,
} from './quotaRows';
import { quotaVendorOf } from './sourceQuota';
import { tenantPoolQuota } from './teamPoolQuota';
import { quotaOfVendor, sortedQuotaWindows, type VendorQuota } from './vendorQuota';

export type QuotaView = {
  rows: QuotaRow[];
  summary: QuotaSummary | null;
  note?: string;
  balance?: { amount: string; red: boolean; detail?: string };
};

/** What a model carries of the quota that its team shares. */
const PoolQuotaSchema = z.object({
  windows: listOf(
    z.object({
      key: z.string().catch(''),
      /** When the window limits a single model. */
      model: optionalText,
      name: optionalText,
      usedPercent: z.number(),
      resetsAt: lenient(z.union([z.number(), z.string()])),
      restorePercent: optionalNumber,
    }),
  ),
});
type PoolQuota = z.infer<typeof PoolQuotaSchema>;

const LOW_BALANCE_YUAN = 5;

/** Null when there is nothing to show. */
export function sourceQuotaView(
  source: ModelSource,
  data: ModelSourcesData,
  now = Date.now(),
): QuotaView | null {
  const vendor = quotaVendorOf(source);
  if (vendor) {
    if (!data.vendorQuota) return null;
    const quota = quotaOfVendor(data.vendorQuota, vendor);
    return quota ? vendorQuotaView(quota, modelNamesOf(source, data.profiles), now) : textView('…');
  }
  if (source.kind === 'key') {
    return source.quotaUnsupported ? textView(t('quota.providerNoQuotaApi')) : null;
  }
  return source.key === 'managed' ? platformView(data) : teamView(source, data, now);
}

/** @param modelNames by the vendor's own ids of the models */
function vendorQuotaView(
  quota: VendorQuota,
  modelNames: ReadonlyMap<string, string>,
  now: number,
): QuotaView {
  if (quota.error) {
    return { rows: [], summary: { text: t('modelV4.qUnreadable'), red: false, retry: true } };
  }
  const windows = sortedQuotaWindows(quota.windows);
  const hasModelLimits = windows.some(([key]) => MODEL_WINDOWS.has(key));
  const rows = windows.flatMap(([key, window]): QuotaRow[] => {
    const { status, windowDurationMins, usedPercent, resetsAt, restorePercent } = window;
    const isForbidden = key === 'overage' && !!status && status !== 'allowed';
    const lengthMins = windowLengthMins(key, windowDurationMins);
    const names = windowNames(key, lengthMins, hasModelLimits);
    if (isForbidden || !names) return [];
    const ofModel = MODEL_WINDOWS.has(key) ? { lengthMins: 0, model: key } : { lengthMins };
    return [{ key, ...names, usedPercent, resetsAt, restorePercent, ...ofModel }];
  });
  for (const { modelId, usedPercent, resetsAt, restorePercent } of quota.buckets) {
    // One that never resets is no limit on time, such as a number of requests that was bought.
    if (!resetsAt) continue;
    const name = modelNames.get(modelId) ?? modelNames.get(modelId.toLowerCase()) ?? modelId;
    const limit = { key: `model:${modelId}`, name, short: name, model: modelId, lengthMins: 0 };
    rows.push({ ...limit, usedPercent, resetsAt, restorePercent });
  }
  return { rows, summary: summaryOf(rows, now), note: creditsNote(quota.credits) };
}

function poolQuotaView({ windows }: PoolQuota, now: number): QuotaView {
  const hasModelLimits = windows.some(({ model }) => !!model);
  const rows = windows.flatMap(({ key, model, name, usedPercent, resetsAt, restorePercent }): QuotaRow[] => {
    const limit = { key, usedPercent, resetsAt, restorePercent };
    if (model) {
      const title = name?.trim() || model;
      return [{ ...limit, name: title, short: title, lengthMins: 0, model }];
    }
    const lengthMins = windowLengthMins(key);
    const names = windowNames(key, lengthMins, hasModelLimits);
    return names ? [{ ...limit, ...names, lengthMins }] : [];
  });
  return { rows, summary: summaryOf(rows, now) };
}

function balanceQuotaView({ balanceYuan, totalTopUp, totalUsed }: BalanceNumbers): QuotaView {
  const amount = yuan(balanceYuan);
  const detail =
    totalTopUp === undefined || totalUsed === undefined
      ? undefined
      : t('modelV4.qBalanceDetail', { paid: yuan(totalTopUp), used: yuan(totalUsed) });
  const summary =
    balanceYuan <= 0
      ? { text: t('modelV4.qBalanceLow'), red: true }
      : { text: t('modelV4.qBalanceShort', { amount }), red: false };
  return { rows: [], summary, balance: { amount, red: balanceYuan <= LOW_BALANCE_YUAN, detail } };
}

function platformView({
  signedIn,
  managedBalanceStatus,
  managedBalance,
}: ModelSourcesData): QuotaView | null {
  if (!signedIn) return null;
  if (managedBalanceStatus) return balanceQuotaView(managedBalanceStatus);
  return managedBalance ? textView(managedBalance) : null;
}

/** In figures where a model of the team has them, else as the team's quota is worded. */
function teamView(source: ModelSource, { profiles }: ModelSourcesData, now: number): QuotaView | null {
  const byId = new Map(profiles.map((profile) => [profile.id, profile]));
  for (const { profileId = '' } of source.models) {
    const { data } = PoolQuotaSchema.safeParse(byId.get(profileId)?.poolQuota);
    if (data && data.windows.length > 0) return poolQuotaView(data, now);
  }
  const team = tenantPoolQuota(source.quotaDetails, now);
  return team && textView(team.text, team.exhausted);
}

/** Vendors know a model by the id under which it is called, or by that behind the vendor's name in its profile. */
function modelNamesOf({ models }: ModelSource, profiles: readonly LlmProfile[]): Map<string, string> {
  const byId = new Map(profiles.map((profile) => [profile.id, profile]));
  const names = new Map<string, string>();
  for (const { profileId = '', name } of models) {
    const [, idOfVendor] = /^[^:]*:(.+)$/s.exec(profileId) ?? [];
    for (const id of [byId.get(profileId)?.chat.model, idOfVendor]) {
      if (id) names.set(id, name).set(id.toLowerCase(), name);
    }
  }
  return names;
}

function creditsNote(credits: VendorQuota['credits']): string | undefined {
  const count = Math.floor(Number(credits?.balance));
  if (!credits?.hasCredits || credits.unlimited || !Number.isFinite(count) || count <= 0) return undefined;
  return t('modelV4.qCredits', { count: count === 1 ? count : formatNumber(count) });
}

function textView(text: string, red = false): QuotaView {
  return { rows: [], summary: { text, red } };
}

/** Nobody owes money here: a small debt from the last call reads as nothing left. */
function yuan(amount: number): string {
  return `¥${formatNumber(Math.max(0, amount), 2)}`;
}
