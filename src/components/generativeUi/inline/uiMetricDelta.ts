/** How far a metric has moved: the line below its value, and whether that is good news. */
import { asText } from './uiValues';

export type MetricDelta = { text: string; tone: 'success' | 'danger' };

/** Null where nothing has moved, and the metric's caption may stand in its place. */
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
  // A text without a number, such as a dash, has at least not fallen.
  const amount = typeof delta === 'number' ? delta : Number(asText(delta).replace(/[^\d.+-]/g, ''));
  return !(amount < 0);
}
