export type SliderRange = { min: number; max: number; step: number };

/** Returns the nearest position of a slider: a multiple of the step, or one of the ends. */
export function nearestStep(value: number, { min, max, step }: SliderRange): number {
  const position = step > 0 ? Math.round(value / step) * step : value;
  // Steps such as 0.1 cause rounding errors after the sixth decimal.
  return Math.max(min, Math.min(max, Number(position.toFixed(6))));
}

/**
 * The ends of a slider's track. The thumb only stops at whole steps from the first one, so both ends are multiples of
 * the step. `nearestStep` turns them into `min` and `max`, and `thumbPosition` does the reverse.
 */
export function trackEnds({ min, max, step }: SliderRange): { start: number; end: number } {
  if (step <= 0 || max <= min) return { start: min, end: max };
  const multiple = (round: (steps: number) => number, value: number) =>
    Number((round(Number((value / step).toFixed(6))) * step).toFixed(6));
  return { start: multiple(Math.floor, min), end: multiple(Math.ceil, max) };
}

/** Returns where on the track the thumb of a slider with this value stands. */
export function thumbPosition(value: number, range: SliderRange): number {
  const { start, end } = trackEnds(range);
  if (value <= range.min) return start;
  return value >= range.max ? end : nearestStep(value, range);
}
