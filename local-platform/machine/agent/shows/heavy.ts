/** Answers that would keep a careless page busy for seconds. */
import type { Show } from '../show';

const LINES = 20_000;
const MARKS = 50_000;
const COLUMNS = 2000;
/**
 * By these numbers the 200,000 characters of the “stars” answer take ten portions, or about 50
 * milliseconds.
 */
const PACE = { everyMs: 5, chars: 20_000 };

export const heavy: Show = {
  words: ['heavy'],
  about:
    'gives a list of 20,000 lines; with “stars”, 50,000 marks that nothing closes; with “table”, one of 2000 columns',
  example: 'heavy list',
  run(steps, { words }) {
    // The pace has to be set before `say`, which otherwise would send these long texts at the
    // usual speed.
    steps.pace = PACE;
    if (/\bstars\b/i.test(words)) return steps.say('**a '.repeat(MARKS));
    if (/\btable\b/i.test(words)) return steps.say(wideTable());
    return steps.say(Array.from({ length: LINES }, (_, line) => `- line ${line + 1}`).join('\n'));
  },
};

/**
 * Builds three rows: a header, the dashes that make it a table in markdown, and one row of
 * content. Columns count from 1.
 */
function wideTable(): string {
  const row = (cell: (column: number) => string) =>
    Array.from({ length: COLUMNS }, (_, column) => cell(column + 1)).join(' | ');
  return [row((column) => `bed ${column}`), row(() => '---'), row((column) => `${column} l`)].join('\n');
}
