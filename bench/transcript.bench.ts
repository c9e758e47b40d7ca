/**
 * The road of a transcript, from a machine's stored rows to the rows of the chat list, beside `JSON.parse` of the same
 * texts. Four times the rows may take about five times as long, and the road three times as long as the parsing.
 */
import { writeTranscriptMessages } from '@/sync/store/transcriptWrite';
import type { PersistedRow } from '@/sync/transcript/records/persistedRows';
import { normalizedOf, parsedChronological } from '@/sync/transcript/records/persistedRows';
import { type Measurement, medianMs } from './measure';
import { transcriptRows } from './transcriptRows';

const ROUNDS = 9;
const SIZES = [1000, 4000, 16_000];

export const measurements: Measurement[] = [
  ...SIZES.map((size) => ({
    name: `transcript of ${size} rows`,
    run: async () => {
      const rows = transcriptRows(size);
      const parse = await medianMs(ROUNDS, () => {
        for (const { role, text } of rows) if (role === 'assistant') JSON.parse(text);
      });
      const road = await medianMs(ROUNDS, () => showTranscript(copyOf(rows)));
      return { time: `${road.toFixed(1)} ms`, 'times JSON.parse': (road / parse).toFixed(2) };
    },
  })),
  ...SIZES.map((size) => ({
    name: `one more message after ${size} rows`,
    run: async () => {
      const [last, ...earlier] = transcriptRows(size);
      const held = showTranscript(earlier);
      const next = normalizedOf(parsedChronological([last as PersistedRow], 'newest-first'));
      const time = await medianMs(1, () => writeTranscriptMessages(held, undefined, next, {}, 0));
      return { time: `${time.toFixed(2)} ms` };
    },
  })),
];

function showTranscript(rows: readonly PersistedRow[]) {
  const records = normalizedOf(parsedChronological(rows, 'newest-first'));
  return writeTranscriptMessages(undefined, undefined, records, { pageBoundary: true }, 0).transcript;
}

/** A row object is read only once, so each round needs its own. */
function copyOf(rows: readonly PersistedRow[]): PersistedRow[] {
  return rows.map((row) => ({ ...row }));
}
