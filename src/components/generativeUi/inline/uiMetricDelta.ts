/** The change of a metric: the line below its value, and whether the change is good. */
import { asText } from './uiValues';

export type MetricDelta = { text: string; tone: 'success' | 'danger' };

/** Null when there is no delta. The metric's caption may then replace the line. */
export function metricDelta(delta: unknown, { label = '', invert = false } = {}): MetricDelta | null {
  if (delta === undefined || delta === null || delta === '') return null;
  const text =
    typeof delta === 'number' ? `${delta >= 0 ? '▲' : '▼'} ${asText(Math.abs(delta))}` : asText(delta);
  return {
    text: label ? `${text}  ${label}` : text,
    tone: isRising(delta) === invert ? 'danger' : 'success',
  };
}

function isRising(delta: unknown): boolean {
  // A text without a number, such as a dash, counts as not having fallen.
  const amount = typeof delta === 'number' ? delta : Number(asText(delta).replace(/[^\d.+-]/g, ''));
  return !(amount < 0);
}
