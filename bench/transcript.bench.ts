/**
 * The processing of a transcript, from a machine's stored rows to the rows of the chat list, compared with `JSON.parse`
 * of the same texts. Four times the rows may take about five times as long, and the processing three times as long as
 * the parsing.
 */
import { longThreadRows } from '@/components/dev/fixtures/longThreadRows';
import { writeTranscriptMessages } from '@/sync/store/transcriptWrite';
import {
  normalizedOf,
  type PersistedRow,
  parsedChronological,
} from '@/sync/transcript/records/persistedRows';
import { growthLine, LINEAR_GROWTH, type Measurement, medianMs, medianMsOfBoth } from './measure';
import { transcriptRows } from './transcriptRows';

const ROUNDS = 9;
const LONGEST = 16_000;
const SIZES = [1000, 4000, LONGEST];

export const measurements: Measurement[] = [
  ...SIZES.map((size) => ({
    name: `transcript of ${size} rows`,
    wanted: 'at most 3 times JSON.parse',
    run: async () => {
      // The same number of rows in total for every size: after a short transcript alone, the garbage collection would
      // fall into another round.
      const rows = transcriptRows(size);
      const copies = Array.from({ length: LONGEST / size });
      const [road, parse] = await medianMsOfBoth(
        ROUNDS,
        () => copies.map(() => showTranscript(copyOf(rows))),
        () => copies.map(() => parsedValues(rows)),
      );
      return [`${(road / copies.length).toFixed(1)} ms, ${(road / parse).toFixed(2)} times JSON.parse`];
    },
  })),
  ...SIZES.map((size) => ({
    name: `one more message after ${size} rows`,
    wanted: 'the same at every size',
    run: async () => {
      const rows = transcriptRows(size + ROUNDS);
      let current = showTranscript(rows.slice(ROUNDS));
      const live = normalizedOf(parsedChronological(rows.slice(0, ROUNDS), 'newest-first'));
      const time = await medianMs(live.length, () => {
        current = writeTranscriptMessages(current, undefined, live.splice(0, 1), {}, 0).transcript;
      });
      return [`${time.toFixed(2)} ms`];
    },
  })),
  {
    name: 'thread of 200 turns with 10 tools each',
    wanted: `${LINEAR_GROWTH}, or as JSON.parse`,
    run: async () => {
      const rows = longThreadRows(200, 10).reverse();
      const longer = longThreadRows(800, 10).reverse();
      const ms = await medianMs(ROUNDS, () => showTranscript(copyOf(rows)));
      const longerMs = await medianMs(ROUNDS, () => showTranscript(copyOf(longer)));
      // Larger heaps are slower: even the parsing can take more than five times as long.
      const parseGrowth = growthLine(
        await medianMs(ROUNDS, () => parsedValues(rows)),
        await medianMs(ROUNDS, () => parsedValues(longer)),
      );
      return [
        `${ms.toFixed(1)} ms for ${rows.length} rows`,
        growthLine(ms, longerMs),
        `JSON.parse: ${parseGrowth}`,
      ];
    },
  },
];

/** Keeps the values, as the real processing does, because most of the time goes into allocating their memory. */
function parsedValues(rows: readonly PersistedRow[]): unknown[] {
  return rows.flatMap(({ role, text }) => (role === 'assistant' ? [JSON.parse(text)] : []));
}

function showTranscript(rows: readonly PersistedRow[]) {
  const records = normalizedOf(parsedChronological(rows, 'newest-first'));
  return writeTranscriptMessages(undefined, undefined, records, { pageBoundary: true }, 0).transcript;
}

/** Each row object is read only once, so each round needs new ones. */
function copyOf(rows: readonly PersistedRow[]): PersistedRow[] {
  return rows.map((row) => ({ ...row }));
}
