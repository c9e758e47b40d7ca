export type SliderRange = { min: number; max: number; step: number };

/** Returns the nearest position of a slider. Positions are counted from `min`, and `max` is always one of them. */
export function nearestStep(value: number, { min, max, step }: SliderRange): number {
  const position = step > 0 ? min + Math.round((value - min) / step) * step : value;
  // Steps such as 0.1 cause rounding errors after the sixth decimal.
  return Math.max(min, Math.min(max, Number(position.toFixed(6))));
}
