/*
 * Changes real files in the working folder through tool calls that the user may turn down. The
 * list is read, one edit is worked out from its text, and the write happens inside the callback of
 * `callTool`; the diary is written in the same way, without reading first. In both, an undefined
 * `denied` means that the call went through, and it chooses the closing sentence.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Show } from '../show';

const FILE = 'todo.md';

/** Ticks the first open line of the list, or begins a new one when all is done. */
function nextEdit(text: string): { before: string; after: string } {
  // The `m` flag lets the pattern match a single line, and without `g` it stops at the first open
  // one. “- [ ] Sow” becomes “- [x] Sow”.
  const open = /^- \[ \] .*$/m.exec(text)?.[0];
  if (open) return { before: open, after: open.replace('[ ]', '[x]') };
  // With no open line left, the last line is kept and a new item is added below it, so the change
  // still has an old text to replace.
  const last = text.trimEnd().split('\n').at(-1) ?? '';
  return { before: last, after: `${last}\n- [ ] Look at the garden again` };
}

function readFile(path: string): string {
  try {
    return readFileSync(path, 'utf8');
  } catch {
    // The file may have been removed. The agent then starts a new one.
    return '# To do\n';
  }
}

export const edit: Show = {
  words: ['edit'],
  about: 'edits a real file and shows the change',
  example: 'edit the list',
  async run(steps) {
    const path = join(steps.workdir, FILE);
    const text = readFile(path);
    await steps.showTool('Read', { file_path: path }, text);
    const { before, after } = nextEdit(text);
    const input = { file_path: path, old_string: before, new_string: after };
    const { denied } = await steps.callTool('Edit', input, 'for-edits', () => {
      // The new text is given as a function, because `replace` would read signs such as `$&` in a
      // plain string as patterns, and a line of the list may contain them.
      writeFileSync(
        path,
        text.replace(before, () => after),
      );
      return { output: `${FILE} was changed.` };
    });
    await steps.say(
      denied === undefined ? `I changed one line of \`${FILE}\`.` : `I left \`${FILE}\` as it was.`,
    );
  },
};

/**
 * One line for each day, from “Day 1” to “Day 200”.
 */
const DAYS = 200;

export const diary: Show = {
  words: ['diary'],
  about: 'asks to write a file that is longer than any screen',
  example: 'write a diary',
  async run(steps) {
    const content = Array.from({ length: DAYS }, (_, day) => `Day ${day + 1}: watered the beans.`).join('\n');
    const path = join(steps.workdir, 'diary.md');
    const { denied } = await steps.callTool('Write', { file_path: path, content }, 'each-time', () => {
      writeFileSync(path, content);
      return { output: 'Written.' };
    });
    await steps.say(denied === undefined ? 'The diary is written.' : 'No diary, then.');
  },
};
