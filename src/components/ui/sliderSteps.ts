export type SliderRange = { min: number; max: number; step: number };

/** The nearest position that a slider has. Positions count from `min`, and `max` is always one. */
export function nearestStep(value: number, { min, max, step }: SliderRange): number {
  const position = step > 0 ? min + Math.round((value - min) / step) * step : value;
  // Steps such as 0.1 leave noise behind the sixth decimal.
  return Math.max(min, Math.min(max, Number(position.toFixed(6))));
}
