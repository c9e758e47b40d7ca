import { t } from '@/text';
import type { ModelSource, ModelSourcesData } from './modelSources';
import { vendorQuotaSummary } from './quotaTexts';
import { tenantPoolQuota, tenantProviderName } from './teamPoolQuota';
import { quotaOfVendor } from './vendorQuota';

/** What is left of a source, in one line. */
export type SourceQuotaLine = {
  text: string;
  color: string | null;
  detailText?: string;
  /** Who provides a team's models. */
  provider?: string;
  exhausted?: boolean;
};

/** Null when nothing is known or to be said. */
export function sourceQuota(
  source: ModelSource,
  { vendorQuota, signedIn, managedBalance }: ModelSourcesData,
  color: string,
): SourceQuotaLine | null {
  const vendor = quotaVendorOf(source);
  if (vendor) {
    if (!vendorQuota) return null;
    const summary = vendorQuotaSummary(quotaOfVendor(vendorQuota, vendor), color);
    return { text: summary.text, color: summary.color };
  }
  if (source.kind === 'key') {
    return source.quotaUnsupported ? { text: t('quota.providerNoQuotaApi'), color } : null;
  }
  if (source.key === 'managed') {
    return signedIn && managedBalance ? { text: managedBalance, color: null } : null;
  }
  const team = tenantPoolQuota(source.quotaDetails);
  if (!team) return null;
  const { text, detailText, exhausted } = team;
  return {
    text,
    color: team.color,
    detailText: detailText && detailText !== text ? `${text} · ${detailText}` : text,
    provider: tenantProviderName(source.title) ?? undefined,
    exhausted,
  };
}

/** The vendor whose quota the machine reads for a source. */
export function quotaVendorOf({ kind, key, quotaVendor }: ModelSource): string | undefined {
  return kind === 'subscription' ? key.replace(/^sub-/, '') : quotaVendor;
}
