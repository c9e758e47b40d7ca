/** One row of the table. `run` returns the lines of the result; `wanted` says what they should be. */
export type Measurement = { name: string; wanted: string; run: () => Promise<string[]> };

export const LINEAR_GROWTH = 'at most about × 5';

export function growthLine(ms: number, fourfoldMs: number): string {
  return `× ${(fourfoldMs / ms).toFixed(1)} for four times the input`;
}

export async function medianMs(times: number, act: () => unknown): Promise<number> {
  const taken: number[] = [];
  for (let round = 0; round < times; round++) {
    const startedAt = performance.now();
    await act();
    taken.push(performance.now() - startedAt);
  }
  return median(taken);
}

export function median(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[values.length >> 1] ?? 0;
}
