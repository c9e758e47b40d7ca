/** The token use of a year, with a cell for each day. Hovering over a cell shows the amount of its day or week. */
import { memo, useMemo, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import { SettingsCard } from '@/components/ui/page/SettingsCard';
import { SectionHeading } from '@/components/ui/SectionHeading';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
import { Text } from '@/components/ui/Text';
import { formatUsageTokens } from '@/sync/models/localUsage';
import {
  buildHeatmap,
  type HeatmapCell,
  type HeatmapDay,
  type HeatmapGrid,
  heatOpacity,
  type MonthLabel,
} from '@/sync/models/usageHeatmap';
import { t, useLanguage } from '@/text';
import { formatDay } from '@/text/formatMoment';
import { ui } from '@/theme/sizeTokens';

type Mode = 'daily' | 'weekly' | 'cumulative';

/** What a cell represents in the current mode: its day or its whole week. */
type Hovered = { label: string; tokens: number };

const CELL_GAP = 3;
const LAST_WEEK = 52;
/** The width of a month's label on a phone, in weeks. */
const COMPACT_LABEL_WEEKS = 6;

export function UsageHeatmap({
  days,
  title = t('i18nSettings.tokenActivity'),
}: {
  days: readonly HeatmapDay[];
  title?: string;
}) {
  const language = useLanguage();
  const [mode, setMode] = useState<Mode>('daily');
  const [hovered, setHovered] = useState<Hovered | null>(null);
  // Memoised by hand, since a new grid renders all cells again.
  const grid = useMemo(() => buildHeatmap(days, language), [days, language]);
  const modes = [
    { key: 'daily', label: t('i18nSettings.daily') },
    { key: 'weekly', label: t('i18nSettings.weekly') },
    { key: 'cumulative', label: t('i18nSettings.cumulative') },
  ] as const;
  return (
    <View style={styles.heatmap}>
      <View style={styles.header}>
        <SectionHeading title={title} style={styles.title} />
        <SegmentedTabs items={modes} active={mode} onChange={setMode} testIdPrefix="usage-activity" />
      </View>
      <SettingsCard testID="usage-token-heatmap">
        <HeatmapCells grid={grid} mode={mode} onHover={setHovered} />
        <MonthRow labels={grid.monthLabels} />
        {hovered && (
          <View style={styles.tooltip}>
            <Text style={styles.tooltipText}>
              {t('i18nSettings.tokensUsed', { ...hovered, tokens: formatUsageTokens(hovered.tokens) })}
            </Text>
          </View>
        )}
      </SettingsCard>
    </View>
  );
}

/** Memoised, so that moving the pointer over the cells renders none of them again. */
const HeatmapCells = memo(function HeatmapCells({
  grid,
  mode,
  onHover,
}: {
  grid: HeatmapGrid;
  mode: Mode;
  onHover: (hovered: Hovered | null) => void;
}) {
  const weekValues = valuesOfWeeks(grid, mode);
  const max = mode === 'daily' ? grid.max : Math.max(1, ...weekValues);
  return (
    // The grid handles this instead of each cell, since the tooltip would otherwise flicker between two
    // cells.
    <View style={styles.grid} onPointerLeave={() => onHover(null)}>
      {grid.weeks.map((week, index) => {
        const tokens = weekValues[index] ?? 0;
        const hoverWeek = () => onHover({ label: weekLabel(week, mode), tokens });
        return (
          <View
            key={week[0]?.key}
            style={styles.week}
            onPointerEnter={mode === 'daily' ? undefined : hoverWeek}
          >
            {week.map((cell) => {
              const value = mode === 'daily' ? cell.value : tokens;
              const hoverDay = () => onHover({ label: dayLabel(cell), tokens: cell.value });
              return (
                <View
                  key={cell.key}
                  role="img"
                  aria-label={t('i18nSettings.tokensUsed', {
                    label: dayLabel(cell),
                    tokens: formatUsageTokens(cell.value),
                  })}
                  onPointerEnter={mode === 'daily' ? hoverDay : undefined}
                  style={[
                    styles.cell,
                    value > 0 && styles.active,
                    // The opacity is rounded because the style runtime adds a CSS rule for each distinct
                    // value.
                    { opacity: Math.round(heatOpacity(value, max) * 100) / 100 },
                  ]}
                  testID={`usage-day-${cell.key}`}
                />
              );
            })}
          </View>
        );
      })}
    </View>
  );
});

function MonthRow({ labels }: { labels: readonly MonthLabel[] }) {
  const { isCompact } = useContentWidth();
  const shown = labels
    // A month that begins in the last column is labelled only if it is the current one. The label of a later
    // month would extend beyond the grid.
    .filter(({ weekIndex, isLast }) => isLast || weekIndex < LAST_WEEK)
    .filter(({ weekIndex }, index, all) => {
      const next = all[index + 1];
      return !isCompact || !next || next.weekIndex - weekIndex >= COMPACT_LABEL_WEEKS;
    });
  return (
    <View style={styles.months} aria-hidden>
      {shown.map(({ weekIndex, label, isLast }) => (
        <Text
          key={weekIndex}
          numberOfLines={1}
          style={[styles.month, isLast ? styles.lastMonth : { left: `${(weekIndex / LAST_WEEK) * 100}%` }]}
        >
          {label}
        </Text>
      ))}
    </View>
  );
}

function valuesOfWeeks({ weeks }: HeatmapGrid, mode: Mode): number[] {
  let running = 0;
  return weeks.map((week) => {
    const sum = week.reduce((total, { value }) => total + value, 0);
    running += sum;
    return mode === 'cumulative' ? running : sum;
  });
}

function dayLabel({ date }: HeatmapCell): string {
  return t('i18nSettings.dayLabel', { date: formatDay(date) });
}

function weekLabel(week: readonly HeatmapCell[], mode: Mode): string {
  const [first = '', last = ''] = [week.at(0), week.at(-1)].map((cell) => formatDay(cell?.date ?? ''));
  return mode === 'cumulative'
    ? t('i18nSettings.cumulativeUntil', { date: last })
    : t('i18nSettings.weekRange', { range: `${first}–${last}` });
}

const styles = StyleSheet.create((theme) => ({
  heatmap: { gap: ui.space[2], marginBottom: ui.space[5] },
  header: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: ui.space[2],
  },
  title: { paddingTop: 0, paddingBottom: 0 },
  grid: { flexDirection: 'row', gap: CELL_GAP },
  week: { flex: 1, gap: CELL_GAP },
  cell: { aspectRatio: 1, borderRadius: 2, backgroundColor: theme.colors.surfaceHighest },
  active: { backgroundColor: theme.colors.textLink },
  months: { height: 16 },
  month: { ...ui.type.caption, position: 'absolute', top: 0, color: theme.colors.textSecondary },
  lastMonth: { right: 0 },
  tooltip: {
    position: 'absolute',
    top: ui.space[2],
    right: ui.space[2],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.text,
    pointerEvents: 'none',
  },
  tooltipText: { ...ui.type.caption, color: theme.colors.surface },
}));
