/** The usage of one machine's agents in a period: the totals, the past year, and breakdowns of the tokens. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { SettingsCard } from '@/components/ui/page/SettingsCard';
import { SettingsSection } from '@/components/ui/page/SettingsPage';
import { Text } from '@/components/ui/Text';
import { moneySurfaceVisible } from '@/config/storefrontPolicy';
import {
  cacheHitPercent,
  contextTokens,
  formatUsageTokens,
  type LocalUsageRecord,
  missCostPercent,
  modelTotals,
  periodCounters,
  sumCounters,
  totalTokens,
  type UsageCounters,
} from '@/sync/models/localUsage';
import { computeStreaks, toHeatmapDays } from '@/sync/models/usageHeatmap';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { UsageBar } from './UsageBar';
import { UsageHeatmap } from './UsageHeatmap';

const SHOWN_CONVERSATIONS = 8;
const ID_CHARS = 8;
const METRIC_MIN_WIDTH = 110;

export function UsageReport({ record }: { record: LocalUsageRecord }) {
  const { colors } = useUnistyles().theme;
  const totals = periodCounters(record);
  const days = toHeatmapDays(record);
  const calls: Metric =
    record.totalCalls === undefined
      ? {
          label: t('i18nSettings.currentStreak'),
          value: t('i18nSettings.streakDays', { count: computeStreaks(days).current }),
        }
      : { label: t('i18nSettings.calls'), value: formatNumber(record.totalCalls) };
  return (
    <>
      <Metrics
        metrics={[
          { label: t('i18nSettings.totalTokens'), value: formatUsageTokens(totalTokens(totals)) },
          { label: t('i18nSettings.contextInput'), value: formatUsageTokens(contextTokens(totals)) },
          { label: t('usage.totalOutput'), value: formatUsageTokens(totals.output) },
          { label: t('i18nSettings.cacheHitRate'), value: percentText(cacheHitPercent(totals)) },
          { label: t('i18nSettings.cacheMissCostShare'), value: percentText(missCostPercent(totals)) },
          calls,
        ]}
        testID="usage-account-summary"
      />
      <Metrics
        metrics={[
          { label: t('i18nSettings.cacheReads'), value: formatUsageTokens(totals.cacheRead) },
          { label: t('i18nSettings.cacheWrites'), value: formatUsageTokens(totals.cacheCreation) },
          { label: t('i18nSettings.uncachedInput'), value: formatUsageTokens(totals.input) },
        ]}
        testID="usage-cache-breakdown"
      />
      <Text style={styles.note}>{t('i18nSettings.statisticsComeFromThisMachinesIsAnEstimateOnly')}</Text>
      <UsageHeatmap days={days} />
      <Breakdown
        title={t('i18nSettings.byModel')}
        rows={modelTotals(record).map((row) => ({
          key: row.model,
          label: row.model || t('i18nSettings.unknownModel'),
          counters: row,
          calls: row.calls,
        }))}
        color={colors.text}
        testID="usage-by-model"
      />
      <Breakdown
        title={moneySurfaceVisible() ? t('i18nSettings.byBillingType') : t('i18nSettings.byQuotaType')}
        rows={record.byCategory.map((row) => ({
          key: `${row.billing} ${row.requestPath}`,
          label: `${billingLabel(row.billing)} · ${pathLabel(row.requestPath)}`,
          counters: row,
          calls: row.calls,
        }))}
        color={colors.text}
        testID="usage-by-billing"
      />
      <Breakdown
        title={t('usage.byProfile')}
        rows={record.byProfile
          .map(({ profileId, profileName, models }) => ({
            key: profileId,
            label: profileName || profileId,
            counters: sumCounters(models),
            calls: null,
          }))
          .sort((a, b) => totalTokens(b.counters) - totalTokens(a.counters))}
        color={colors.text}
        testID="usage-by-profile"
      />
      <Breakdown
        title={t('i18nSettings.byConversationTop8')}
        rows={record.bySession.map((row) => ({
          key: row.sessionId,
          label: `${row.sessionId.slice(0, ID_CHARS)} · ${row.models.join(', ') || t('i18nSettings.unknownModel')}`,
          counters: row,
          calls: row.calls,
        }))}
        shownRows={SHOWN_CONVERSATIONS}
        color={colors.textLink}
        testID="usage-by-session"
      />
    </>
  );
}

type Metric = { label: string; value: string };

function Metrics({ metrics, testID }: { metrics: readonly Metric[]; testID: string }) {
  return (
    <SettingsCard style={styles.metrics} testID={testID}>
      <View style={styles.metricRows}>
        {metrics.map(({ label, value }) => (
          <View key={label} style={styles.metric}>
            <Text numberOfLines={1} style={styles.metricValue}>
              {value}
            </Text>
            <Text style={styles.metricLabel}>{label}</Text>
          </View>
        ))}
      </View>
    </SettingsCard>
  );
}

type BreakdownRow = { key: string; label: string; counters: UsageCounters; calls: number | null };

/** The bars compare all rows, including hidden ones. */
function Breakdown({
  title,
  rows,
  shownRows,
  color,
  testID,
}: {
  title: string;
  rows: readonly BreakdownRow[];
  shownRows?: number;
  color: string;
  testID: string;
}) {
  if (rows.length === 0) return null;
  const largest = rows.reduce((max, { counters }) => Math.max(max, totalTokens(counters)), 1);
  return (
    <SettingsSection title={title}>
      <SettingsCard style={styles.bars} testID={testID}>
        {rows.slice(0, shownRows).map(({ key, label, counters, calls }) => (
          <UsageBar
            key={key}
            label={label}
            value={totalTokens(counters)}
            maxValue={largest}
            color={color}
            formatValue={(total) => formatUsageTokens(total) + hitText(counters) + callsText(calls)}
          />
        ))}
      </SettingsCard>
    </SettingsSection>
  );
}

function percentText(percent: number | null): string {
  return percent === null ? '—' : `${formatNumber(percent)}%`;
}

function hitText(counters: UsageCounters): string {
  const percent = cacheHitPercent(counters);
  return percent === null ? '' : t('i18nSettings.cacheHit', { percent: formatNumber(percent) });
}

function callsText(count: number | null): string {
  return count === null ? '' : t('i18nSettings.callsSuffix', { count });
}

/** A value that only newer machines know is shown unchanged. */
function billingLabel(billing: string): string {
  switch (billing) {
    case 'platform':
      return t('i18nSettings.platformQuota');
    case 'subscription':
      return t('i18nSettings.subscription');
    case 'byok':
      return t('i18nSettings.ownKey');
    default:
      return billing;
  }
}

function pathLabel(requestPath: string): string {
  switch (requestPath) {
    case 'serverRelay':
      return t('i18nSettings.serverRelay');
    case 'direct':
      return t('i18nSettings.directFromMachine');
    default:
      return requestPath;
  }
}

const styles = StyleSheet.create((theme) => ({
  metrics: { padding: 0, overflow: 'hidden' },
  // The card clips the first lines, so that only those between two metrics remain.
  metricRows: { flexDirection: 'row', flexWrap: 'wrap', marginTop: -1, marginLeft: -1 },
  metric: {
    flexGrow: 1,
    flexShrink: 1,
    flexBasis: METRIC_MIN_WIDTH,
    minWidth: METRIC_MIN_WIDTH,
    gap: ui.space[1],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[3],
    borderTopWidth: 1,
    borderLeftWidth: 1,
    borderColor: theme.colors.divider,
  },
  metricValue: {
    ...ui.type.heading,
    ...semiBoldText(),
    color: theme.colors.text,
    fontVariant: ['tabular-nums'],
  },
  metricLabel: { ...ui.type.caption, color: theme.colors.textSecondary },
  note: { ...ui.type.caption, color: theme.colors.textSecondary, marginBottom: ui.space[2] },
  bars: { gap: ui.space[3] },
}));
