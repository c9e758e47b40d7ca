export type SliderRange = { min: number; max: number; step: number };

/** Returns the nearest position of a slider. Positions are counted from `min`, and `max` is always one of them. */
export function nearestStep(value: number, { min, max, step }: SliderRange): number {
  const position = step > 0 ? min + Math.round((value - min) / step) * step : value;
  // Steps such as 0.1 cause rounding errors after the sixth decimal.
  return Math.max(min, Math.min(max, Number(position.toFixed(6))));
}

/**
 * The end of a browser's slider. Its thumb only stops at whole steps, so it could never reach a `max` between two of
 * them. `nearestStep` turns this position into `max`.
 */
export function trackEnd({ min, max, step }: SliderRange): number {
  if (step <= 0 || max <= min) return max;
  const steps = Math.ceil(Number(((max - min) / step).toFixed(6)));
  return Number((min + steps * step).toFixed(6));
}
