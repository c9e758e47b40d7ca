/** The components of the workbench catalogue, which is the product's own. */
import type { ComponentType } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { isJsonObject } from '@/utils/json';
import type { UiChartSeries } from '../charts/chartGeometry';
import { UiChart } from '../charts/UiChart';
import { metricDelta } from '../inline/uiMetricDelta';
import { tableCells, tableColumns } from '../inline/uiTableData';
import { asNum, asStrArray, itemText } from '../inline/uiValues';
import { StepperField } from '../pieces/Controls';
import { DataTable } from '../pieces/DataTable';
import { Badge, Callout, KeyValueList, Metric, ProgressBar } from '../pieces/Displays';
import { ShownByData } from '../pieces/PanelPicture';
import { pieceStyles } from '../pieces/pieceStyles';
import { toneColor } from '../toneColors';
import {
  type A2uiViewProps,
  placeOf,
  readNumber,
  readText,
  useShownNumber,
  writeBoundValue,
} from './a2uiRenderContext';
import { shownNumber } from './BasicInputs';
import { renderChildList } from './childList';

const TABLE_MAX_ROWS = 300;

/** The name of a chart's only series. This text is the same in every language. */
const VALUE = '数值';

function A2uiConditional({ comp, values, rctx }: A2uiViewProps) {
  const child = renderChildList([values.condition ? comp.child : comp.elseChild], {
    ...rctx,
    axis: 'column',
  });
  return <ShownByData value={true}>{child}</ShownByData>;
}

function A2uiMetric(props: A2uiViewProps) {
  const { delta, invert } = props.values;
  return (
    <Metric
      label={readText(props, 'label')}
      value={readText(props, 'value')}
      delta={metricDelta(delta, { label: readText(props, 'deltaLabel'), invert: Boolean(invert) })}
      caption={readText(props, 'caption')}
    />
  );
}

function A2uiChart(props: A2uiViewProps) {
  const { labels, series, values, stacked } = props.values;
  const title = readText(props, 'title');
  return (
    <View style={styles.chart}>
      {!!title && <Text style={pieceStyles.title}>{title}</Text>}
      <UiChart
        kind={readText(props, 'kind') || 'line'}
        labels={asStrArray(labels)}
        series={
          Array.isArray(series)
            ? series.filter(isJsonObject).map(chartSeries)
            : Array.isArray(values)
              ? [{ name: readText(props, 'label') || VALUE, values: numbersOf(values) }]
              : []
        }
        height={readNumber(props, 'height', 200)}
        stacked={stacked === true}
      />
    </View>
  );
}

function chartSeries({ name, values, color }: Record<string, unknown>, index: number): UiChartSeries {
  return {
    name: itemText(name) || `S${index + 1}`,
    values: numbersOf(values),
    color: typeof color === 'string' ? toneColor(color, color) : undefined,
  };
}

function numbersOf(values: unknown): number[] {
  return Array.isArray(values) ? values.map((value) => asNum(value)) : [];
}

export function A2uiDataTable(props: A2uiViewProps) {
  const { comp, values, rctx } = props;
  const columns = tableColumns(comp.columns);
  const rows = Array.isArray(values.rows) ? values.rows.slice(0, TABLE_MAX_ROWS) : [];
  return (
    <DataTable
      place={placeOf(props)}
      columns={columns}
      rows={rows.map((row) => ({ cells: tableCells(row, columns) }))}
      width={rctx.width}
    />
  );
}

function A2uiKeyValue({ values: { items } }: A2uiViewProps) {
  const pairs = Array.isArray(items)
    ? items.filter(isJsonObject).map(({ label, key, value }) => ({ label: itemText(label ?? key), value }))
    : Object.entries(isJsonObject(items) ? items : {}).map(([label, value]) => ({ label, value }));
  return <KeyValueList items={pairs.map(({ label, value }) => ({ label, value: itemText(value) }))} />;
}

function A2uiProgress(props: A2uiViewProps) {
  const { accent } = useUnistyles().theme.colors;
  const share = readNumber(props, 'value', 0) / (readNumber(props, 'max', 100) || 100);
  return (
    <ProgressBar
      label={readText(props, 'label')}
      caption={readText(props, 'caption')}
      share={Math.max(0, Math.min(1, share))}
      color={toneColor(props.values.tone, accent.base)}
    />
  );
}

function A2uiBadge(props: A2uiViewProps) {
  return (
    <Badge
      label={readText(props, 'label', 'text')}
      color={toneColor(props.values.tone, toneColor('info', ''))}
    />
  );
}

function A2uiCallout(props: A2uiViewProps) {
  return (
    <Callout
      tone={props.values.tone ?? 'info'}
      title={readText(props, 'title')}
      text={readText(props, 'text', 'value')}
    />
  );
}

function A2uiStepper(props: A2uiViewProps) {
  const min = readNumber(props, 'min', Number.NEGATIVE_INFINITY);
  const max = readNumber(props, 'max', Number.POSITIVE_INFINITY);
  const value = useShownNumber(props, Math.max(min, Math.min(max, 0)));
  return (
    <StepperField
      label={readText(props, 'label')}
      value={value}
      min={min}
      max={max}
      step={readNumber(props, 'step', 1)}
      display={shownNumber(props, value)}
      onChange={(moved) => writeBoundValue(props, moved)}
    />
  );
}

export const workbenchComponents: readonly (readonly [string, ComponentType<A2uiViewProps>])[] = [
  ['Conditional', A2uiConditional],
  ['Metric', A2uiMetric],
  ['Chart', A2uiChart],
  ['DataTable', A2uiDataTable],
  ['KeyValue', A2uiKeyValue],
  ['Progress', A2uiProgress],
  ['Badge', A2uiBadge],
  ['Callout', A2uiCallout],
  ['Stepper', A2uiStepper],
];

const styles = StyleSheet.create({
  chart: { gap: ui.space[2], minWidth: 0 },
});
