/*
 * Looks for a text in the files of the working folder and shows the steps as three tools: a list
 * of files, the matching lines, and a web page. The first two results come from the real folder,
 * while the page is fixed text and nothing is fetched. The folder is read anew for the list and
 * for the search.
 */
import { readdir, readFile } from 'node:fs/promises';
import { join, relative } from 'node:path';
import type { Show } from '../show';

const PAGE = 'https://garden.example/beans';
/**
 * The weeks count from 0, so weeks 1 to 4 say “daily” and weeks 5 to 12 “every third day”.
 */
const PAGE_TEXT = `# Beans

Beans like a warm bed and a stick each. Sow them in May, when the nights are mild, and keep the soil damp until they show.

${Array.from({ length: 12 }, (_, week) => `Week ${week + 1}: water the bed ${week < 4 ? 'daily' : 'every third day'}, and look under the leaves for snails.`).join('\n')}
`;

async function filesIn(folder: string): Promise<string[]> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  // Paths are made relative before the filter, so it looks at the top of the folder only:
  // `.git/config` goes, and so do `.gitignore` and `.github`. Sorting gives the results a steady
  // order.
  return entries
    .filter((entry) => entry.isFile())
    .map((entry) => relative(folder, join(entry.parentPath, entry.name)))
    .filter((path) => !path.startsWith('.git'))
    .sort();
}

/**
 * The words are matched as plain text, without regard to case. Lines are counted from 1, so a
 * match in the third line of `plan.md` reads `plan.md:3: …`.
 */
async function linesWith(words: string, folder: string): Promise<string[]> {
  const found: string[] = [];
  for (const path of await filesIn(folder)) {
    const lines = (await readFile(join(folder, path), 'utf8')).split('\n');
    for (const [index, line] of lines.entries()) {
      if (line.toLowerCase().includes(words.toLowerCase()))
        found.push(`${path}:${index + 1}: ${line.trim()}`);
    }
  }
  return found;
}

/** Searches the real files for the text after the word. */
export const search: Show = {
  words: ['search'],
  opensMessage: true,
  about: 'looks for words in its folder, and reads a web page about them',
  example: 'search beans',
  async run(steps, message) {
    // “search: beans” leaves “beans”. The word alone leaves nothing, and the default steps in,
    // which also keeps an empty pattern from matching every line.
    const pattern = message.words.trim().replace(/^search\b[:\s]*/i, '') || 'beans';
    await steps.showTool('glob', { pattern: '**/*' }, (await filesIn(steps.workdir)).join('\n'));
    const found = await linesWith(pattern, steps.workdir);
    await steps.showTool(
      'grep',
      { pattern, path: '.', output_mode: 'content' },
      found.join('\n') || 'No matches found',
    );
    await steps.showTool('fetch', { url: PAGE, prompt: 'When do beans want water?' }, PAGE_TEXT);
    await steps.say(`I found “${pattern}” on ${found.length} lines, and a page that tells more.`);
  },
};
