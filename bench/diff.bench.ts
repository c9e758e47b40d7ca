/**
 * The computations of an edit's views before they can render it, in Node. The browser runs them in one task, so none
 * may take 50 ms, and four times the change may take about five times as long.
 */
import { calculateUnifiedDiff } from '@/components/tools/diff/unifiedDiff';
import { growthLine, LINEAR_GROWTH, type Measurement, medianMs } from './measure';

const ROUNDS = 9;

const WORDS = 'const let value return if else for item list map filter total ( ) { } = => ; . "text" 0'.split(
  ' ',
);

/** Lines that look like code, and depend only on the seed. */
function codeLines(count: number, seed: number): string[] {
  let state = seed;
  const pick = (limit: number) => {
    state = (state * 1_103_515_245 + 12_345) % 2 ** 31;
    return Math.floor((state / 2 ** 31) * limit);
  };
  const word = () => WORDS[pick(WORDS.length)];
  return Array.from({ length: count }, () =>
    ['  '.repeat(pick(5)), ...Array.from({ length: 2 + pick(9) }, word)].join(' '),
  );
}

type Texts = [before: string, after: string];

const CASES: { name: string; texts: (size: number) => Texts }[] = [
  {
    name: 'a rewrite of 2,000 lines',
    texts: (size) => [codeLines(2000 * size, 1).join('\n'), codeLines(2000 * size, 2).join('\n')],
  },
  {
    name: '500 lines for 500 similar ones',
    texts: (size) => {
      const lines = Array.from(
        { length: 500 * size },
        (_, at) => `  const value${at} = read(${at}, options);`,
      );
      return [lines.join('\n'), lines.map((line) => line.replace('value', 'number')).join('\n')];
    },
  },
  {
    name: 'one line of 20,000 characters',
    texts: (size) => {
      const line = codeLines(2000 * size, 3)
        .join(' ')
        .slice(0, 20_000 * size);
      return [line, `${line.slice(0, line.length / 2)} new ${line.slice(line.length / 2)}`];
    },
  },
  {
    name: '1,000 lines in another order',
    texts: (size) => {
      const lines = Array.from({ length: 1000 * size }, (_, at) => `line ${at} of the list`);
      return [lines.join('\n'), lines.toSorted().toReversed().join('\n')];
    },
  },
];

export const measurements: Measurement[] = CASES.map(({ name, texts }) => ({
  name: `diff: ${name}`,
  wanted: `below 50 ms; ${LINEAR_GROWTH}`,
  run: async () => {
    const [single, fourfold] = [texts(1), texts(4)];
    const time = await medianMs(ROUNDS, () => calculateUnifiedDiff(...single));
    const fourfoldTime = await medianMs(ROUNDS, () => calculateUnifiedDiff(...fourfold));
    return [`${time.toFixed(1)} ms`, growthLine(time, fourfoldTime)];
  },
}));
