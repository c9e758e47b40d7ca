/** A small chart within a message. It isn't interactive. */
import { memo } from 'react';
import { processColor, View } from 'react-native';
import Svg, { Circle, G, Line, Path } from 'react-native-svg';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { OWN_COLOR } from '@/components/ui/ownColor';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { asText } from '../inline/uiValues';
import { useDrawnEntries } from '../pieces/useDrawnEntries';
import { useOwnWidth } from '../useOwnWidth';
import {
  barPath,
  type CartesianChart,
  type ChartData,
  cartesianChart,
  joinByColor,
  type PieChart,
  paletteColor,
  pieChart,
  type UiChartSeries,
} from './chartGeometry';

type UiChartProps = ChartData & { height?: number };

const HEIGHT = { usual: 200, min: 120, max: 420 };
const DONUT_HOLE = 0.58;
const SPOKEN_VALUES_MAX = 24;

/** Renders a "line", "area", "bar", "pie" or "donut" chart. Any other kind is a line chart. */
export const UiChart = memo(function UiChart({ height = HEIGHT.usual, ...data }: UiChartProps) {
  const { width, view } = useOwnWidth();
  const size = { width, height: Math.min(HEIGHT.max, Math.max(HEIGHT.min, height)) };
  const isRound = data.kind === 'pie' || data.kind === 'donut';
  const colors = data.series.map(seriesColor);
  return (
    <View {...view} style={styles.chart}>
      <View
        accessible
        accessibilityRole="image"
        accessibilityLabel={spokenChart(data)}
        style={{ height: size.height }}
      >
        {width > 0 &&
          (isRound ? (
            <Pie chart={pieChart(data.series, size)} size={size} isDonut={data.kind === 'donut'} />
          ) : (
            <Cartesian chart={cartesianChart(data, size)} size={size} colors={colors} />
          ))}
      </View>
      {isRound ? (
        <Legend names={data.labels} colors={data.labels.map((_, index) => paletteColor(index))} />
      ) : (
        colors.length > 1 && <Legend names={data.series.map(({ name }) => name)} colors={colors} />
      )}
    </View>
  );
});

/** The series keeps its default colour when the given one is invalid, or refers to an external picture. */
function seriesColor({ color }: UiChartSeries, index: number): string {
  return color && processColor(color) != null ? color : paletteColor(index);
}

function spokenChart({ labels, series }: ChartData): string {
  const spokenSeries = ({ name, values }: UiChartSeries) => {
    const points = values
      .slice(0, SPOKEN_VALUES_MAX)
      .map((value, index) => `${labels[index] ?? ''} ${asText(value)}`);
    return `${name}: ${points.join(', ')}`;
  };
  return series.map(spokenSeries).join('; ');
}

type Size = { width: number; height: number };

function Cartesian({
  chart,
  size,
  colors,
}: {
  chart: CartesianChart;
  size: Size;
  colors: readonly string[];
}) {
  const { gridlines, bars, lines, labels } = chart;
  // The colour of dividers is invisible on the panel.
  const { glassBorder } = useUnistyles().theme.colors.overlay;
  return (
    <>
      <Svg {...size} aria-hidden>
        {gridlines.map(({ y }, index) => (
          <Line key={index} x1={40} x2={size.width - 8} y1={y} y2={y} stroke={glassBorder} strokeWidth={1} />
        ))}
        {joinByColor(bars.map((bar) => ({ color: colors[bar.series] ?? '', path: barPath(bar) }))).map(
          ([color, path]) => (
            <Path key={color} d={path} fill={color} />
          ),
        )}
        {lines.map(({ series, path, area, dots }) => (
          <G key={series}>
            {area && <Path d={area} fill={colors[series]} fillOpacity={0.18} />}
            <Path d={path} fill="none" stroke={colors[series]} strokeWidth={2} strokeLinejoin="round" />
            {dots.map(({ x, y }, index) => (
              <Circle key={index} cx={x} cy={y} r={2.5} fill={colors[series]} />
            ))}
          </G>
        ))}
      </Svg>
      {gridlines.map(({ y, text }, index) => (
        <Text
          key={index}
          numberOfLines={1}
          style={[styles.note, styles.tick, { top: y - NOTE.lineHeight / 2 }]}
        >
          {text}
        </Text>
      ))}
      {labels.map(({ x, text }) => (
        <Text key={x} numberOfLines={1} style={[styles.note, styles.label, labelPlace(x, size.width)]}>
          {text}
        </Text>
      ))}
    </>
  );
}

/** Centres the label below its point. That of a line's last point, at the end of the chart, could run out of it. */
function labelPlace(x: number, width: number) {
  return x > width - 9 ? ({ right: 0, textAlign: 'right' } as const) : { left: x - LABEL_WIDTH / 2 };
}

function Pie({ chart, size, isDonut }: { chart: PieChart; size: Size; isDonut: boolean }) {
  const { center, radius, slices } = chart;
  const { panel } = useUnistyles().theme.colors.chat;
  const disc = { cx: center.x, cy: center.y };
  const [first] = slices;
  const wedges = slices.map(({ index, path }) => ({ color: paletteColor(index), path: path ?? '' }));
  return (
    <Svg {...size} aria-hidden>
      {first?.path === null ? (
        <Circle {...disc} r={radius} fill={paletteColor(first.index)} />
      ) : (
        joinByColor(wedges).map(([color, path]) => (
          <Path key={color} d={path} fill={color} stroke={panel} strokeWidth={1.5} />
        ))
      )}
      {isDonut && <Circle {...disc} r={radius * DONUT_HOLE} fill={panel} />}
    </Svg>
  );
}

function Legend({ names, colors }: { names: readonly string[]; colors: readonly string[] }) {
  return (
    <View style={styles.legend}>
      {useDrawnEntries(names).map((name, index) => (
        <View key={index} style={styles.entry}>
          <View {...OWN_COLOR} style={[styles.swatch, { backgroundColor: colors[index] }]} />
          <Text style={styles.name}>{name}</Text>
        </View>
      ))}
    </View>
  );
}

const NOTE = { fontSize: 10, lineHeight: 12 };
const LABEL_WIDTH = 64;

const styles = StyleSheet.create((theme) => ({
  chart: { alignSelf: 'stretch', minWidth: 0 },
  note: { ...NOTE, position: 'absolute', color: theme.colors.textSecondary, fontVariant: ['tabular-nums'] },
  tick: { left: 0, width: 34, textAlign: 'right' },
  label: { bottom: 4, width: LABEL_WIDTH, textAlign: 'center' },
  legend: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[3], paddingTop: ui.space[2] },
  entry: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  swatch: { width: 10, height: 10, borderRadius: 3 },
  name: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
