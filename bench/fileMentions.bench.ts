/**
 * The cost of the suggestions for a file mention in a large working tree. There is a frame of 16 ms between two keys,
 * in which an idle desktop computer parses the same paths from JSON about five times.
 */
import { filesAndFolders, indexOf } from '@/sync/suggestionFile';
import { growthLine, LINEAR_GROWTH, type Measurement, medianMs } from './measure';

const ROUNDS = 9;
const PATHS = 50_000;
const SHOWN = 5;
const WORDS = [
  'account',
  'button',
  'conversation',
  'editor',
  'invoice',
  'layout',
  'message',
  'session',
  'theme',
];

/**
 * A word, a single letter, letters that occur everywhere, a path, separate words, a typing error, and a query without
 * matches.
 */
const QUERIES = ['message', 's', 'src/', 'src/theme/inv', 'edit 4711', 'converastion', 'srcx', 'qqqqqqqqqq'];

function paths(count: number): string[] {
  const word = (n: number) => WORDS[n % WORDS.length];
  return Array.from(
    { length: count },
    (_, n) => `src/${word(n >> 8)}/${word(n >> 5)}-${n >> 5}/${word(n)}${word(n >> 2)}${n}.test.tsx`,
  );
}

async function slowestQueryMs(count: number): Promise<{ query: string; ms: number }> {
  const index = indexOf(filesAndFolders(paths(count)));
  let slowest = { query: '', ms: 0 };
  for (const query of QUERIES) {
    const ms = await medianMs(ROUNDS, () => index.search(query, SHOWN));
    if (ms > slowest.ms) slowest = { query, ms };
  }
  return slowest;
}

export const measurements: Measurement[] = [
  {
    name: 'mentions: the slowest query among 50,000 paths',
    wanted: `at most about × 2 of JSON.parse, ${LINEAR_GROWTH}`,
    run: async () => {
      const { query, ms } = await slowestQueryMs(PATHS);
      const json = JSON.stringify(paths(PATHS));
      const parseMs = await medianMs(ROUNDS, () => JSON.parse(json));
      const quarter = await slowestQueryMs(PATHS / 4);
      return [
        `${ms.toFixed(1)} ms for "${query}", × ${(ms / parseMs).toFixed(1)} of JSON.parse`,
        growthLine(quarter.ms, ms),
      ];
    },
  },
  {
    name: 'mentions: 50,000 listed paths made searchable',
    wanted: LINEAR_GROWTH,
    run: async () => {
      const prepareMs = (count: number) => {
        const listed = paths(count);
        return medianMs(ROUNDS, () => indexOf(filesAndFolders(listed)));
      };
      const ms = await prepareMs(PATHS);
      return [`${ms.toFixed(0)} ms, once in five minutes`, growthLine(await prepareMs(PATHS / 4), ms)];
    },
  },
];
