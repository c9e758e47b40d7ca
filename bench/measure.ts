/** One row of the table: its columns by name. */
export type Measurement = { name: string; run: () => Promise<Record<string, string>> };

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
