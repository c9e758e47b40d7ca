/*
 * Writes a small source file into the working folder and then changes it with three edits in one
 * tool call. The calls carry the same text and edits that their callbacks use to write the file,
 * so what the conversation shows and what lies on the disk agree.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Show } from '../show';

const FILE = 'watering.ts';

const FIRST_DRAFT = `type Bed = { plant: string; litres: number };

/** How much water the beds need today. */
export function waterFor(beds: Bed[], rain: number): number {
    let total = 0;
    for (const bed of beds) {
        total += bed.litres;
    }
    return total - rain * 0.8;
}

export function report(beds: Bed[], rain: number): string {
    const litres = waterFor(beds, rain);
    return 'Today the garden needs ' + litres + ' litres, and the barrel by the shed holds two hundred of them.';
}
`;

/**
 * The order matters. The first edit looks for a line that contains `rain`, so it must come before
 * the second, which renames every `rain`, including the one that the first has just put back. Each
 * `old_string` has to match the draft to the space, with its indentation of four.
 */
const EDITS = [
  {
    old_string: `    let total = 0;
    for (const bed of beds) {
        total += bed.litres;
    }
    return total - rain * 0.8;`,
    new_string: `    const total = beds.reduce((sum, bed) => sum + bed.litres, 0);
    // Heavy rain must not ask for less than nothing.
    return Math.max(0, total - rain * 0.8);`,
  },
  { old_string: 'rain', new_string: 'rainMm', replace_all: true },
  {
    old_string: `    return 'Today the garden needs ' + litres + ' litres, and the barrel by the shed holds two hundred of them.';`,
    new_string: `    if (litres === 0) return 'Today the garden needs no water.';
    return \`Today the garden needs \${litres} litres, and the barrel by the shed holds two hundred of them.\`;`,
  },
];

export const rewrite: Show = {
  words: ['rewrite'],
  about: 'writes a real file, and then changes several places in it at once',
  example: 'rewrite the watering',
  async run(steps) {
    const path = join(steps.workdir, FILE);
    await steps.callTool('Write', { file_path: path, content: FIRST_DRAFT }, 'none', () => {
      writeFileSync(path, FIRST_DRAFT);
      return { output: `${FILE} was written.` };
    });
    await steps.callTool('MultiEdit', { file_path: path, edits: EDITS }, 'none', () => {
      // Starts from the draft in memory and gives each edit the result of the one before; the file
      // is not read again.
      writeFileSync(path, EDITS.reduce(edited, FIRST_DRAFT));
      return { output: `${EDITS.length} places were changed.` };
    });
    await steps.say(`\`${FILE}\` now counts the rain, and never asks for less than nothing.`);
  },
};

function edited(text: string, { old_string, new_string, replace_all }: (typeof EDITS)[number]): string {
  // The replacement is a function because a plain string would have patterns such as `$&` filled
  // in. Without `replace_all` only the first match changes, and a text that is not found leaves
  // everything as it was.
  return replace_all
    ? text.replaceAll(old_string, () => new_string)
    : text.replace(old_string, () => new_string);
}
