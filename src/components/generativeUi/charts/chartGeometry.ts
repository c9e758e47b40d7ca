/** Computes the position of everything in a chart, in points from the top left of the drawing. */

export type UiChartSeries = { name: string; values: readonly number[]; color?: string };

export const PALETTE = [
  '#4F7DF3',
  '#F2994A',
  '#27AE60',
  '#EB5757',
  '#9B51E0',
  '#2BACCC',
  '#F2C94C',
  '#828282',
] as const;

export function paletteColor(index: number): string {
  return PALETTE[index % PALETTE.length] ?? PALETTE[0];
}

const PLOT = { left: 40, top: 8, right: 8, bottom: 22 };
const GRID_STEPS = [0, 0.25, 0.5, 0.75, 1];
/** The share of a position's width that its bars occupy. */
const BAR_SHARE = 0.7;
const BAR_GAP = 2;
const DOTS_MAX = 24;
const LABEL_MIN_DISTANCE = 48;
const LABEL_MAX_CHARS = 8;

type Point = { x: number; y: number };
export type ChartBar = { x: number; y: number; width: number; height: number; series: number };
type ChartLine = { series: number; path: string; area: string | null; dots: Point[] };

export type CartesianChart = {
  gridlines: { y: number; text: string }[];
  bars: ChartBar[];
  lines: ChartLine[];
  labels: { x: number; text: string }[];
};

export type ChartData = {
  kind: string;
  labels: readonly string[];
  series: readonly UiChartSeries[];
  stacked?: boolean;
};

export function cartesianChart(
  { kind, labels, series: given, stacked = false }: ChartData,
  size: { width: number; height: number },
): CartesianChart {
  const series = given.map(({ values, ...rest }) => ({ ...rest, values: values.map(drawable) }));
  const isBar = kind === 'bar';
  const plotWidth = size.width - PLOT.left - PLOT.right;
  const plotHeight = size.height - PLOT.top - PLOT.bottom;
  const positions = series.reduce((most, { values }) => Math.max(most, values.length), labels.length || 1);
  const { low, high } = scaleOf(isBar && stacked ? stackHeights(series, positions) : valuesOf(series));
  const span = high - low || 1;
  const yOf = (value: number) => PLOT.top + plotHeight - ((value - low) / span) * plotHeight;
  const slot = plotWidth / positions;
  const xOf = (position: number) => {
    if (isBar) return PLOT.left + (position + 0.5) * slot;
    return PLOT.left + (positions === 1 ? plotWidth / 2 : (position / (positions - 1)) * plotWidth);
  };

  const bars = (): ChartBar[] => {
    const group = slot * BAR_SHARE;
    const share = stacked ? group : group / series.length;
    const width = stacked ? group : Math.max(1, share - BAR_GAP);
    const found: ChartBar[] = [];
    for (let position = 0; position < positions; position += 1) {
      let base = 0;
      for (const [index, { values }] of series.entries()) {
        const value = values[position] ?? 0;
        if (value === 0 || (stacked && value < 0)) continue;
        const [top, bottom] = [yOf(Math.max(base, base + value)), yOf(Math.min(base, base + value))];
        const x = xOf(position) - group / 2 + (stacked ? 0 : index * share);
        found.push({ x, y: top, width, height: bottom - top, series: index });
        if (stacked) base += value;
      }
    }
    return found;
  };

  const lines = (): ChartLine[] =>
    series.flatMap(({ values }, index) => {
      const dots = values.map((value, position) => ({ x: xOf(position), y: yOf(value) }));
      const [first, last] = [dots[0], dots.at(-1)];
      if (!first || !last) return [];
      const along = dots.map(({ x, y }) => `${round(x)} ${round(y)}`).join('L');
      const ground = round(yOf(0));
      const area = `M${round(first.x)} ${ground}L${along}L${round(last.x)} ${ground}Z`;
      return {
        series: index,
        path: `M${along}`,
        area: kind === 'area' ? area : null,
        dots: dots.length > DOTS_MAX ? [] : dots,
      };
    });

  return {
    gridlines: GRID_STEPS.map((step) => {
      const value = low + span * step;
      return { y: yOf(value), text: shortNum(value) };
    }),
    bars: isBar ? bars() : [],
    lines: isBar ? [] : lines(),
    labels: shownLabels(labels, positions, plotWidth).map(({ position, text }) => ({
      x: xOf(position),
      text,
    })),
  };
}

/** The sum of larger numbers would be infinity, which can't be drawn. */
const DRAWN_MAX = 1e300;

function drawable(value: number): number {
  return Math.max(-DRAWN_MAX, Math.min(DRAWN_MAX, value)) || 0;
}

function scaleOf(values: readonly number[]): { low: number; high: number } {
  // A loop, since a long series would exceed the number of arguments that a call can have.
  let [low, high] = [0, 0];
  for (const value of values) {
    low = Math.min(low, value);
    high = Math.max(high, value);
  }
  return { low, high: niceMax(high) };
}

function valuesOf(series: readonly UiChartSeries[]): number[] {
  return series.flatMap(({ values }) => values);
}

function stackHeights(series: readonly UiChartSeries[], positions: number): number[] {
  return Array.from({ length: positions }, (_, position) =>
    series.reduce((sum, { values }) => sum + Math.max(0, values[position] ?? 0), 0),
  );
}

/** As many labels as fit without overlapping. */
function shownLabels(labels: readonly string[], positions: number, plotWidth: number) {
  const room = Math.max(1, Math.floor(plotWidth / LABEL_MIN_DISTANCE));
  const step = Math.max(1, Math.ceil(positions / room));
  return labels.flatMap((label, position) =>
    position % step === 0 ? { position, text: shortLabel(label) } : [],
  );
}

function shortLabel(label: string): string {
  const chars = Array.from(label);
  return chars.length > LABEL_MAX_CHARS ? `${chars.slice(0, LABEL_MAX_CHARS - 1).join('')}…` : label;
}

/** A round number at or above the value, as the top of the scale. */
export function niceMax(value: number): number {
  if (value <= 0) return 1;
  const power = 10 ** Math.floor(Math.log10(value));
  // Digits after the 9th are rounding errors of the division.
  const share = value / power - 1e-9;
  return power * ([1, 2, 2.5, 5].find((step) => step >= share) ?? 10);
}

export function shortNum(value: number): string {
  const size = Math.abs(value);
  if (size >= 1e9) return `${Number((value / 1e9).toFixed(1))}B`;
  if (size >= 1e6) return `${Number((value / 1e6).toFixed(1))}M`;
  if (size >= 1e4) return `${Number((value / 1e3).toFixed(1))}k`;
  return String(Number(value.toFixed(2)));
}

export type PieChart = {
  center: Point;
  radius: number;
  /** A slice that fills the whole chart has no path, because it is the full disc. */
  slices: { index: number; path: string | null }[];
};

const FULL_CIRCLE = 2 * Math.PI;

/** Slices run clockwise from the top. Only the first series counts, and negative values count as 0. */
export function pieChart(
  series: readonly UiChartSeries[],
  { width, height }: { width: number; height: number },
): PieChart {
  const values = (series[0]?.values ?? []).map((value) => Math.max(0, value));
  const total = values.reduce((sum, value) => sum + value, 0) || 1;
  const radius = Math.min(width, height) / 2 - 4;
  const center = { x: width / 2, y: height / 2 };
  const rim = (angle: number) =>
    `${round(center.x + radius * Math.sin(angle))} ${round(center.y - radius * Math.cos(angle))}`;

  let start = 0;
  const slices = values.flatMap((value, index) => {
    const sweep = (value / total) * FULL_CIRCLE;
    const from = start;
    start += sweep;
    if (sweep === 0) return [];
    if (sweep >= FULL_CIRCLE - 1e-6) return { index, path: null };
    const arc = `A${radius} ${radius} 0 ${sweep > Math.PI ? 1 : 0} 1 ${rim(start)}`;
    return { index, path: `M${round(center.x)} ${round(center.y)}L${rim(from)}${arc}Z` };
  });
  return { center, radius, slices };
}

const BAR_CORNER = 2;

export function barPath({ x, y, width, height }: ChartBar): string {
  const r = Math.min(BAR_CORNER, width / 2, height / 2);
  // The corners of such a thin bar are invisible, and arcs are slow to draw.
  if (r < 1) return `M${x} ${y}h${width}v${height}h${-width}Z`;
  const [across, down] = [width - 2 * r, height - 2 * r];
  const corner = (toX: number, toY: number) => `a${r} ${r} 0 0 1 ${toX} ${toY}`;
  return [
    `M${x + r} ${y}h${across}${corner(r, r)}v${down}${corner(-r, r)}`,
    `h${-across}${corner(-r, -r)}v${-down}${corner(r, -r)}Z`,
  ].join('');
}

/**
 * Joins all shapes of a colour into one path: a chart may have thousands, and drawing each by itself would block the
 * page.
 */
export function joinByColor(
  shapes: readonly { color: string; path: string }[],
): [color: string, path: string][] {
  const paths = new Map<string, string[]>();
  for (const { color, path } of shapes) {
    const known = paths.get(color);
    if (known) known.push(path);
    else paths.set(color, [path]);
  }
  return Array.from(paths, ([color, joined]) => [color, joined.join('')]);
}

function round(length: number): number {
  return Math.round(length * 100) / 100;
}
