import { useState } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { FailureText } from '@/components/ui/StatusText';
import { useBalanceStatus } from '@/hooks/useBalanceStatus';
import { useMachineSnapshotRefresh } from '@/hooks/useMachineSnapshotRefresh';
import type { BalanceStatus } from '@/sync/api/apiBalance';
import {
  QUOTA_GREY,
  QUOTA_RED,
  quotaStaleHint,
  quotaUsageColor,
  quotaWindowLabel,
} from '@/sync/models/quotaTexts';
import {
  quotaRemainingPercent,
  sortedQuotaWindows,
  type VendorQuota,
  vendorQuotaOf,
} from '@/sync/models/vendorQuota';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { formatReset, momentText, vendorDetailsTitle, vendorQuotaTrigger } from './accountQuota';
import { QuotaLine, QuotaNote, QuotaSection, QuotaStatus, QuotaTitle } from './QuotaStatus';
import { QuotaText } from './QuotaText';
import { balanceTone, formatYuan, resolveSettingsBalanceYuan } from './yuan';

const LINE = { alignSelf: 'flex-start' } as const;

/** Shows the account's balance or, if a subscription pays for the model, what is left of that. */
export function NorvoBalanceIndicator({
  machineId,
  hasBalance,
  vendor,
  modelId,
}: {
  machineId: string | null;
  hasBalance: boolean;
  vendor: string | null;
  modelId: string | null;
}) {
  const { colors } = useUnistyles().theme;
  const [isOpen, setOpen] = useState(false);
  const balance = useBalanceStatus({ enabled: hasBalance });
  const machine = useMachineSnapshotRefresh(machineId);
  const { snapshot } = machine;
  const quota = vendor ? vendorQuotaOf(snapshot, vendor) : null;
  const amount = resolveSettingsBalanceYuan(snapshot, balance.data?.balanceYuan);

  const balanceStatus = () => {
    const tone = amount === null ? 'normal' : balanceTone(amount);
    const color = { critical: colors.warningCritical, low: colors.box.warning.border, normal: undefined }[
      tone
    ];
    if (balance.error) return { text: t('quota.balanceUnavailable'), color };
    if (amount === null) return { text: t('quota.balanceLoading') };
    return { text: t('quota.balanceAmount', { amount: formatYuan(amount) }), color };
  };
  const status = hasBalance || !vendor ? balanceStatus() : vendorQuotaTrigger(vendor, quota, modelId);

  const toggle = (opens: boolean) => {
    setOpen(opens);
    if (opens && vendor) void machine.refresh({ force: false });
    if (hasBalance && amount === null && !balance.loading) void balance.reload();
  };
  const refresh = () => {
    void machine.refresh();
    if (hasBalance) void balance.reload();
  };
  const record = balance.data ?? (amount === null ? undefined : { balanceYuan: amount });
  return (
    <QuotaStatus {...status} isOpen={isOpen} onToggle={toggle}>
      {machine.error && <FailureText color="textDestructive">{t('quota.refreshFailed')}</FailureText>}
      <QuotaNote>{machine.loading ? t('quota.refreshing') : readAt(snapshot?.fetchedAtMs)}</QuotaNote>
      <PlainPressable
        disabled={machine.loading}
        hitSlop={ui.space[2]}
        onPress={refresh}
        style={LINE}
        testID="quota-refresh"
      >
        <QuotaNote>{t('quota.refresh')}</QuotaNote>
      </PlainPressable>
      {hasBalance && (
        <NorvoBalanceDetails record={record} isLoading={balance.loading} error={balance.error?.message} />
      )}
      {vendor && <VendorQuotaSection vendor={vendor} quota={quota} />}
    </QuotaStatus>
  );
}

function readAt(fetchedAtMs: unknown): string {
  return typeof fetchedAtMs === 'number'
    ? t('quota.snapshotUpdated', { time: momentText(fetchedAtMs / 1000) })
    : t('quota.noSnapshot');
}

function NorvoBalanceDetails({
  record,
  isLoading,
  error,
}: {
  record: BalanceStatus | undefined;
  isLoading: boolean;
  error: string | undefined;
}) {
  if (error !== undefined || !record) {
    return (
      <QuotaSection>
        {error === undefined ? (
          <QuotaNote>{isLoading ? t('quota.balanceFetching') : t('quota.noBalance')}</QuotaNote>
        ) : (
          <FailureText color="textDestructive">{error}</FailureText>
        )}
      </QuotaSection>
    );
  }
  const { balanceYuan, totalTopUp, totalUsed } = record;
  return (
    <QuotaSection>
      <QuotaTitle>{t('quota.managedBalance')}</QuotaTitle>
      <QuotaLine
        label={t('quota.remaining')}
        hint={t('quota.accountQuotaModels')}
        value={formatYuan(balanceYuan)}
        valueColor={balanceYuan <= 0 ? QUOTA_RED : QUOTA_GREY}
      />
      {totalTopUp !== undefined && totalUsed !== undefined && (
        <QuotaNote>
          {t('quota.balanceTotals', { topUpTotal: formatYuan(totalTopUp), used: formatYuan(totalUsed) })}
        </QuotaNote>
      )}
    </QuotaSection>
  );
}

function VendorQuotaSection({ vendor, quota }: { vendor: string; quota: VendorQuota | null }) {
  const { colors } = useUnistyles().theme;
  const title = vendorDetailsTitle(vendor);
  if (!title) return null;
  if (!quota || quota.error) {
    return (
      <QuotaSection>
        <QuotaTitle>{title}</QuotaTitle>
        {quota ? (
          <FailureText color="textDestructive">{quota.error}</FailureText>
        ) : (
          <QuotaNote>{t('quota.fetching')}</QuotaNote>
        )}
      </QuotaSection>
    );
  }
  const { stale, windows, buckets, planType } = quota;
  const percentLeft = (usedPercent: number) =>
    t('quota.remainingPercent', { value: quotaRemainingPercent(usedPercent) });
  return (
    <QuotaSection>
      <QuotaTitle>{title}</QuotaTitle>
      {stale && <QuotaText color={colors.box.warning.border}>{quotaStaleHint(quota)}</QuotaText>}
      {sortedQuotaWindows(windows).map(([key, { usedPercent, resetsAt }]) => (
        <QuotaLine
          key={key}
          label={quotaWindowLabel(key)}
          hint={formatReset(resetsAt)}
          value={percentLeft(usedPercent)}
          valueColor={quotaUsageColor(usedPercent)}
        />
      ))}
      {buckets.map(({ modelId, tokenType, usedPercent, resetsAt, remainingAmount: amount }) => (
        <QuotaLine
          key={`${modelId} ${tokenType}`}
          label={modelId}
          hint={formatReset(resetsAt)}
          value={amount ? t('quota.remainingAmount', { amount }) : percentLeft(usedPercent)}
          valueColor={quotaUsageColor(usedPercent)}
        />
      ))}
      {!!planType && <QuotaNote>{t('quota.plan', { plan: planType })}</QuotaNote>}
    </QuotaSection>
  );
}
