export type UiChartSeries = { name: string; values: readonly number[]; color?: string };

type UiChartProps = {
  /** "line", "area", "bar", "pie" or "donut"; anything else draws as a line. */
  kind: string;
  labels: readonly string[];
  series: readonly UiChartSeries[];
  height?: number;
  stacked?: boolean;
};

export function UiChart(_: UiChartProps) {
  return null;
}
