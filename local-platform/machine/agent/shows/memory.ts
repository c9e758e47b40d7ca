/*
 * Appends the message to a file for its scope, then shows four memory calls: save, recall, list
 * and read. The files have to be written first, because the later calls show what is really in
 * them. The paths shown come from `FILES`, while the real files are named after the scope in the
 * `memory` folder of the home.
 */
import { appendFile, mkdir, readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Show } from '../show';

const FILES = { private: 'notes/wishes.md', global: 'knowledge/general.md' };

/**
 * Collects the different words of three letters or more, in any script. “The bed is dry” gives
 * “the”, “bed” and “dry”.
 */
const wordsOf = (text: string) => new Set(text.toLowerCase().match(/\p{L}{3,}/gu) ?? []);

/** Keeps what the user says in real files, one for each scope, and looks it up again. */
export const memory: Show = {
  words: ['remember', 'memory'],
  about: 'notes what you say, and looks through its notes',
  example: 'remember that the south bed is dry',
  async run(steps, message) {
    const folder = join(steps.home, 'memory');
    // A separate word such as “everyone” or “all” makes the note global; otherwise it is private.
    const scope = /\b(?:everybody|everyone|all)\b/i.test(message.words) ? 'global' : 'private';
    await mkdir(folder, { recursive: true });
    await appendFile(join(folder, scope), `${message.words.trim()}\n`);
    const scopes = (await readdir(folder)).sort();
    const pathOf = (name: string) =>
      name === 'global' ? `[global] ${FILES.global}` : `[private:wobba] ${FILES.private}`;

    steps.remember(message.words.trim(), scope === 'global');
    await steps.showTool('memory', { action: 'save', file_path: FILES[scope], scope }, 'Saved.');
    const wanted = wordsOf(message.words);
    const notes = await Promise.all(
      scopes.map(async (name) => {
        const text = (await readFile(join(folder, name), 'utf8')).trim();
        // The score is the share of wanted words that the file contains. The file just added to
        // holds all of them and gets 1.00. A message without such words would divide by zero,
        // which the minimum of 1 prevents.
        const score = [...wanted].filter((word) => wordsOf(text).has(word)).length / Math.max(1, wanted.size);
        return `--- ${pathOf(name)} (score: ${score.toFixed(2)}) ---\n${text}\n`;
      }),
    );
    await steps.showTool('memory', { action: 'recall', query: [...wanted].join(' ') }, notes.join('\n'));
    await steps.showTool('memory', { action: 'list' }, scopes.map((name) => `- ${pathOf(name)}`).join('\n'));
    // Read anew, this time without trimming, so the last call shows the file with the new line in
    // it.
    const saved = await readFile(join(folder, scope), 'utf8');
    await steps.showTool('memory', { action: 'read', file_path: FILES[scope] }, saved);
    await steps.say('I have noted that, and I will remember it in other conversations too.');
  },
};
