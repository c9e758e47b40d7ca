import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Show } from '../show';

const FILE = 'todo.md';

/** Ticks the first open line of the list, or begins a new one when all is done. */
function nextEdit(text: string): { before: string; after: string } {
  const open = /^- \[ \] .*$/m.exec(text)?.[0];
  if (open) return { before: open, after: open.replace('[ ]', '[x]') };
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
