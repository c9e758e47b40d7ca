/**
 * The time of the markdown parser, in Node. It parses a complete reply as a whole, and a streaming one only in its last
 * part. Malicious texts may take no longer than others of their length.
 */
import { followStream, growingParts, NO_STREAM_PARTS } from '@/components/chat/live/streamParts';
import { parseMarkdown } from '@/components/markdown/parseMarkdown';
import { growthLine, LINEAR_GROWTH, type Measurement, median, medianMs } from './measure';

const ROUNDS = 9;
const REPLY_CHARS = 50_000;
const STEPS = 500;

/**
 * Mixes a heading, bold and italic text, a link, code, nested lists, a table and a fenced block,
 * so that a reply made of it exercises many branches of the parser.
 */
const SECTION = `## What changed

The beds now know their **water**, as [planned](https://example.com/plan), and \`waterFor\` adds it up:

- one litre for each plant, *more* in July
- nothing on days with rain
  1. as measured here
  2. or as forecast

| Bed | Litres |
|---|---:|
| tomatoes | 18 |
| \`beans\` | 12 |

\`\`\`ts
export const waterFor = (beds: Bed[]) => beds.reduce((sum, bed) => sum + bed.litres, 0);
\`\`\`

`;
/**
 * Repeats more sections than needed and cuts to exactly 50,000 characters, so the reply may end in
 * the middle of a construct, as a stream does.
 */
const reply = SECTION.repeat(Math.ceil(REPLY_CHARS / SECTION.length)).slice(0, REPLY_CHARS);

/**
 * Most pieces open something that is never closed properly, which tempts a parser to search the
 * rest of the text again for each one. `count` is in pieces, not characters: 50,000 times `[a](`
 * is 200,000 characters.
 */
const HOSTILE = [
  { name: '20,000 lines of a list', piece: '- an item\n', count: 20_000 },
  { name: '50,000 times "**a "', piece: '**a ', count: 50_000 },
  ...['`', '[', '$', '|', '_', '[a](', '*a_ ', '> '].map((piece) => ({
    name: `50,000 times "${piece}"`,
    piece,
    count: 50_000,
  })),
];

export const measurements: Measurement[] = [
  {
    name: 'markdown: a reply of 50,000 characters',
    wanted: 'far below 50 ms',
    run: async () => [`${(await medianMs(ROUNDS, () => parseMarkdown(reply))).toFixed(1)} ms`],
  },
  {
    name: `markdown: the same in ${STEPS} steps`,
    wanted: 'far below 16 ms each',
    run: async () => {
      // Each step hands its parts to the next, as a live stream would, and only those that can
      // still grow are parsed again. Starting anew at every step would measure the whole text each
      // time.
      let parts = NO_STREAM_PARTS;
      const taken: number[] = [];
      for (let step = 1; step <= STEPS; step++) {
        // Adds 100 characters a step, 50,000 / 500, and the last step has the whole reply. The cut
        // is made before the clock starts.
        const text = reply.slice(0, (step * reply.length) / STEPS);
        const startedAt = performance.now();
        parts = followStream(text, parts);
        for (const part of growingParts(parts)) parseMarkdown(part.text);
        taken.push(performance.now() - startedAt);
      }
      const total = taken.reduce((sum, ms) => sum + ms, 0);
      // The median hides a few slow steps, but the total includes them.
      return [`${median(taken).toFixed(2)} ms a step, ${total.toFixed(0)} ms in all`];
    },
  },
  ...HOSTILE.map(({ name, piece, count }) => ({
    name: `markdown: ${name}`,
    wanted: LINEAR_GROWTH,
    run: async () => {
      const time = (times: number) => {
        // Built once for each size, so that joining the pieces isn't timed.
        const text = piece.repeat(times);
        return medianMs(ROUNDS, () => parseMarkdown(text));
      };
      const [once, fourfold] = [await time(count), await time(4 * count)];
      return [`${once.toFixed(0)} ms`, growthLine(once, fourfold)];
    },
  })),
];
