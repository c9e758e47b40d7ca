/** One row of the table. `run` returns the lines of the result; `wanted` says what they should be. */
export type Measurement = { name: string; wanted: string; run: () => Promise<string[]> };

export const LINEAR_GROWTH = 'at most about × 5';

export function growthLine(ms: number, fourfoldMs: number): string {
  return `× ${(fourfoldMs / ms).toFixed(1)} for four times the input`;
}

export async function medianMs(times: number, act: () => unknown): Promise<number> {
  const taken: number[] = [];
  for (let round = 0; round < times; round++) taken.push(await msOf(act));
  return median(taken);
}

/** For comparisons: the two run alternately, so that other programs on the machine slow both down alike. */
export async function medianMsOfBoth(
  times: number,
  first: () => unknown,
  second: () => unknown,
): Promise<[first: number, second: number]> {
  const [firstTaken, secondTaken]: [number[], number[]] = [[], []];
  for (let round = 0; round < times; round++) {
    firstTaken.push(await msOf(first));
    secondTaken.push(await msOf(second));
  }
  return [median(firstTaken), median(secondTaken)];
}

async function msOf(act: () => unknown): Promise<number> {
  const startedAt = performance.now();
  await act();
  return performance.now() - startedAt;
}

export function median(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[values.length >> 1] ?? 0;
}
