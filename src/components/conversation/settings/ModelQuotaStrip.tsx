/** The remaining quota of a conversation's model: that of a team, a subscription or the balance. */
import { useUnistyles } from 'react-native-unistyles';
import { balanceTone, formatYuan, resolveSettingsBalanceYuan } from '@/components/models/quota/yuan';
import { PercentBar } from '@/components/ui/PercentBar';
import { moneySurfaceVisible } from '@/config/storefrontPolicy';
import { useBalanceStatus } from '@/hooks/useBalanceStatus';
import { useMachineSnapshotRefresh } from '@/hooks/useMachineSnapshotRefresh';
import { useNow } from '@/hooks/useNow';
import type { LlmProfile } from '@/sync/models/llmProfile';
import { QUOTA_GREY } from '@/sync/models/quotaTexts';
import { tenantPoolQuota, tenantProviderName } from '@/sync/models/teamPoolQuota';
import { vendorQuotaOf } from '@/sync/models/vendorQuota';
import { t } from '@/text';
import { modelQuotaSource, summaryBarPercent, vendorQuotaStripView } from './modelQuota';
import { StripError, StripFrame, StripLine, StripText } from './QuotaStripParts';

const MINUTE_MS = 60_000;

export function ModelQuotaStrip({ machineId, model }: { machineId: string; model: LlmProfile | undefined }) {
  const source = modelQuotaSource(model, moneySurfaceVisible());
  switch (source.kind) {
    case 'none':
      return null;
    case 'summary':
      return <TenantSummaryStrip summary={source.text} pickerGroup={model?.pickerGroup} />;
    case 'vendor':
      return <VendorStrip machineId={machineId} vendor={source.vendor} modelId={model?.id ?? null} />;
    case 'unsupported':
      return (
        <StripFrame>
          <StripText text={t('quota.providerNoQuotaApi')} />
        </StripFrame>
      );
    case 'balance':
      return <BalanceStrip machineId={machineId} />;
  }
}

function TenantSummaryStrip({
  summary,
  pickerGroup,
}: {
  summary: string;
  pickerGroup: string | null | undefined;
}) {
  const { radio } = useUnistyles().theme.colors;
  const quota = tenantPoolQuota(summary);
  if (!quota) {
    return (
      <StripFrame>
        <StripText text={summary} />
      </StripFrame>
    );
  }
  const { text, detailText, exhausted } = quota;
  const color = quota.color === QUOTA_GREY ? undefined : quota.color;
  const percent = summaryBarPercent(quota);
  const provider = tenantProviderName(pickerGroup);
  return (
    <StripFrame>
      {percent !== null && (
        <PercentBar
          percent={percent}
          color={color ?? radio.active}
          style={exhausted && { backgroundColor: color }}
        />
      )}
      <StripLine value={text} color={color} note={provider && t('quota.providedBy', { name: provider })} />
      {detailText !== '' && detailText !== text && <StripText text={detailText} />}
    </StripFrame>
  );
}

function VendorStrip({
  machineId,
  vendor,
  modelId,
}: {
  machineId: string;
  vendor: string;
  modelId: string | null;
}) {
  const { radio, warningCritical, box } = useUnistyles().theme.colors;
  const now = useNow(MINUTE_MS);
  const { snapshot, loading, error, refresh } = useMachineSnapshotRefresh(machineId);
  const quota = vendorQuotaOf(snapshot, vendor);
  const unreachable = error && t('quota.snapshotUnreachable');
  const view =
    quota || !snapshot || error
      ? vendorQuotaStripView(quota, unreachable, now, modelId)
      : ({ kind: 'empty' } as const);
  const retry = { busy: loading, onRetry: () => void refresh() };

  switch (view.kind) {
    case 'loading':
      return (
        <StripFrame>
          <StripText text={t('quota.fetching')} />
        </StripFrame>
      );
    case 'empty':
      return <StripError {...retry} tone="muted" message={t('quota.noData')} />;
    case 'error': {
      const { message } = view;
      return <StripError {...retry} message={quota ? t('quota.readFailed', { reason: message }) : message} />;
    }
    case 'reading': {
      const { tone, stale, remainingPercent, valueText, resetText, title } = view;
      const isNormal = tone === 'normal' && !stale;
      const color = tone === 'critical' ? warningCritical : isNormal ? radio.active : box.warning.border;
      return (
        <StripFrame>
          <PercentBar percent={remainingPercent} color={color} />
          <StripLine
            value={resetText ? `${valueText} · ${resetText}` : valueText}
            color={isNormal ? undefined : color}
            note={title}
          />
        </StripFrame>
      );
    }
  }
}

function BalanceStrip({ machineId }: { machineId: string }) {
  const { warningCritical, box } = useUnistyles().theme.colors;
  const { data, loading, error, reload } = useBalanceStatus();
  const { snapshot } = useMachineSnapshotRefresh(machineId);
  const amount = resolveSettingsBalanceYuan(snapshot, data?.balanceYuan);

  if (amount === null) {
    if (error) {
      const message = t('quota.balanceReadFailed', { reason: error.message });
      return <StripError message={message} busy={loading} onRetry={() => void reload()} />;
    }
    return (
      <StripFrame>
        <StripText text={loading ? t('quota.balanceFetching') : t('quota.noBalance')} />
      </StripFrame>
    );
  }
  const tone = balanceTone(amount);
  const color = tone === 'critical' ? warningCritical : tone === 'low' ? box.warning.border : undefined;
  return (
    <StripFrame>
      <StripLine
        value={t('quota.balanceRemaining', { amount: formatYuan(amount) })}
        color={color}
        note={t('quota.managedBalanceShort')}
      />
    </StripFrame>
  );
}
