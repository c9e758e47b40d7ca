/** The nodes that display something. */
import { useState, useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { isJsonObject } from '@/utils/json';
import type { UiChartSeries } from '../charts/chartGeometry';
import { UiChart } from '../charts/UiChart';
import { DataTable, type TableRow } from '../pieces/DataTable';
import { Badge, Callout, KeyValueList, Metric, ProgressBar } from '../pieces/Displays';
import { PanelPicture } from '../pieces/PanelPicture';
import { pieceStyles } from '../pieces/pieceStyles';
import { useDrawnEntries } from '../pieces/useDrawnEntries';
import { toneColor } from '../toneColors';
import { placeOf, type UiNodeProps, useUiFields } from './uiContext';
import { extendScope, resolve, resolveText, safeEvaluate, type UiScope } from './uiExpression';
import { metricDelta } from './uiMetricDelta';
import { tableCells, tableColumns } from './uiTableData';
import { asNum, asStrArray } from './uiValues';

export function UiTitle(props: UiNodeProps) {
  const field = useUiFields(props);
  const isSmall = asNum(props.node.level, 1) >= 2;
  return (
    <Text role="heading" aria-level={isSmall ? 4 : 3} style={isSmall ? pieceStyles.title : styles.title}>
      {field.text('value', 'text')}
    </Text>
  );
}

const TEXT_SIZES = new Map<unknown, typeof ui.type.caption>([
  ['small', ui.type.caption],
  ['large', ui.type.title],
]);

export function UiText(props: UiNodeProps) {
  const { tone, size, bold, align } = props.node;
  const field = useUiFields(props);
  const { colors } = useUnistyles().theme;
  const color = toneColor(tone, tone === 'muted' ? colors.textSecondary : colors.text);
  return (
    <Text
      selectable
      style={[
        TEXT_SIZES.get(size) ?? ui.type.body,
        !!bold && semiBoldText(),
        { color: inkOf(color, colors) },
        (align === 'center' || align === 'right') && { textAlign: align },
      ]}
    >
      {field.text('value', 'text')}
    </Text>
  );
}

export function UiBadge(props: UiNodeProps) {
  const field = useUiFields(props);
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <Badge
      label={field.text('label', 'value', 'text')}
      color={toneColor(field.value('tone'), textSecondary)}
    />
  );
}

export function UiCallout(props: UiNodeProps) {
  const field = useUiFields(props);
  return (
    <Callout tone={field.value('tone')} title={field.text('title')} text={field.text('value', 'text')} />
  );
}

export function UiMetric(props: UiNodeProps) {
  const field = useUiFields(props);
  const options = { label: field.text('deltaLabel'), invert: !!props.node.invert };
  return (
    <Metric
      label={field.text('label')}
      value={field.text('value')}
      delta={metricDelta(field.value('delta'), options)}
      caption={field.text('caption')}
    />
  );
}

export function UiKeyValue(props: UiNodeProps) {
  const field = useUiFields(props);
  const text = (value: unknown) => resolveText(value, field.scope);
  const items = field.value('items');
  const pairs = Array.isArray(items)
    ? items
        .filter(isJsonObject)
        .map(({ label, key, value }) => ({ label: text(label) || text(key), value: text(value) }))
    : Object.entries(isJsonObject(items) ? items : {}).map(([label, value]) => ({
        label,
        value: text(value),
      }));
  return <KeyValueList items={pairs} />;
}

const TABLE_MAX_ROWS = 500;

export function UiTable(props: UiNodeProps) {
  const { node, ctx } = props;
  const { scope, value } = useUiFields(props);
  const columns = tableColumns(node.columns);
  const rows = value('rows');
  const readRow = (row: unknown): TableRow => {
    const inRow = isJsonObject(row) ? extendScope(scope, { row }) : scope;
    return { cells: tableCells(row, columns).map((cell) => resolve(cell, inRow)) };
  };
  const isHighlighted = (highlight: string) => (row: TableRow, index: number) => {
    const shown = Object.fromEntries(columns.map(({ key }, column) => [key, row.cells[column]]));
    return !!safeEvaluate(highlight, extendScope(scope, { row: shown, index }), false);
  };
  return (
    <DataTable
      place={placeOf(props)}
      columns={columns}
      rows={Array.isArray(rows) ? rows.slice(0, TABLE_MAX_ROWS).map(readRow) : []}
      width={ctx.width}
      isHighlighted={typeof node.highlight === 'string' ? isHighlighted(node.highlight) : undefined}
    />
  );
}

export function UiChartNode(props: UiNodeProps) {
  const { kind, height, stacked } = props.node;
  const field = useUiFields(props);
  const title = field.text('title');
  const series = field.value('series');
  return (
    <View style={styles.chart}>
      {!!title && <Text style={pieceStyles.title}>{title}</Text>}
      <UiChart
        kind={typeof kind === 'string' ? kind : 'line'}
        labels={asStrArray(field.value('labels')).map((label) => resolveText(label, field.scope))}
        series={
          Array.isArray(series)
            ? series.map((one, index) => chartSeries(one, index, field.scope))
            : [
                {
                  name: field.text('label') || 'value',
                  values: chartValues(field.value('values'), field.scope),
                },
              ]
        }
        height={asNum(height, 200)}
        stacked={stacked === true}
      />
    </View>
  );
}

function chartSeries(series: unknown, index: number, scope: UiScope): UiChartSeries {
  const { name, values, color } = isJsonObject(series) ? series : {};
  return {
    name: resolveText(name, scope) || `S${index + 1}`,
    values: chartValues(resolve(values, scope), scope),
    color: typeof color === 'string' ? toneColor(color, color) : undefined,
  };
}

function chartValues(values: unknown, scope: UiScope): number[] {
  return Array.isArray(values) ? values.map((value) => asNum(resolve(value, scope))) : [];
}

export function UiProgress(props: UiNodeProps) {
  const field = useUiFields(props);
  const { accent } = useUnistyles().theme.colors;
  const share = field.number('value', 0) / (field.number('max', 1) || 1);
  return (
    <ProgressBar
      label={field.text('label')}
      caption={field.text('caption')}
      share={Math.max(0, Math.min(1, share))}
      color={toneColor(field.value('tone'), accent.base)}
    />
  );
}

export function UiList(props: UiNodeProps) {
  const { ordered } = props.node;
  const field = useUiFields(props);
  const items = field.value('items');
  const text = (value: unknown) => resolveText(value, field.scope);
  return (
    <View style={styles.list}>
      {useDrawnEntries(Array.isArray(items) ? items : []).map((item, index) => {
        const parts: Record<string, unknown> = isJsonObject(item) ? item : { title: item };
        const subtitle = text(parts.subtitle) || text(parts.description);
        const trailing = text(parts.trailing) || text(parts.value);
        return (
          <View key={index} style={styles.item}>
            <Text
              style={[
                pieceStyles.quiet,
                pieceStyles.figures,
                ordered === true ? styles.number : styles.bullet,
              ]}
            >
              {ordered === true ? `${index + 1}.` : '•'}
            </Text>
            <View style={styles.itemWords}>
              <Text selectable style={pieceStyles.body}>
                {text(parts.title) || text(parts.label)}
              </Text>
              {!!subtitle && <Text style={pieceStyles.caption}>{subtitle}</Text>}
            </View>
            {!!trailing && <Text style={[pieceStyles.strong, styles.trailing]}>{trailing}</Text>}
          </View>
        );
      })}
    </View>
  );
}

/** Only addresses whose content nobody can read or change in transit. */
const PICTURE_ADDRESS = /^https:\/\//i;

export function UiImage(props: UiNodeProps) {
  const field = useUiFields(props);
  const src = field.text('src');
  const caption = field.text('caption');
  const [missing, setMissing] = useState('');
  const { textSecondary } = useUnistyles().theme.colors;
  const { hasEntries, panel } = props.ctx;
  const isUsed = useSyncExternalStore(panel.subscribe, panel.isUsed, panel.isUsed);
  if (!PICTURE_ADDRESS.test(src)) return null;
  const ratio = field.number('aspectRatio', 0);
  const frame = [styles.pictureFrame, { aspectRatio: ratio > 0 ? ratio : 16 / 9 }];
  return (
    <View style={styles.picture}>
      {missing === src ? (
        <View accessible role="img" aria-label={caption || undefined} style={frame}>
          <Icon name="image-outline" color={textSecondary} />
        </View>
      ) : (
        <PanelPicture
          place={placeOf(props)}
          uri={src}
          label={caption}
          isPrivate={hasEntries && isUsed}
          isWritten={src === props.node.src}
          fit={props.node.fit === 'contain' ? 'contain' : 'cover'}
          onError={() => setMissing(src)}
          style={frame}
        />
      )}
      {!!caption && <Text style={pieceStyles.caption}>{caption}</Text>}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  title: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  chart: { gap: ui.space[2], minWidth: 0 },
  list: { gap: ui.space[2] },
  item: { flexDirection: 'row', gap: ui.space[2] },
  itemWords: { flex: 1, minWidth: 0 },
  trailing: { maxWidth: '50%', textAlign: 'right' },
  number: { flexShrink: 0, width: 22 },
  bullet: { flexShrink: 0, width: 14 },
  picture: { gap: ui.space[2] },
  pictureFrame: {
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.chat.panelLow,
  },
}));
