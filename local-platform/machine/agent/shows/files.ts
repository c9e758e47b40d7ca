/*
 * Writes files into a folder below the working folder and reports each one. A number in the words
 * asks for that many notes; without one, the four texts and a picture are made. Each file is its
 * own tool call, awaited before the next.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { paintedPicture } from '../../transcript/picture';
import type { Show } from '../show';

const FOLDER = 'spring';

const TEXTS = {
  'Plan.md': '# Spring\n\n1. Turn the beds.\n2. Sow the beans in May.\n',
  'Seeds.csv': 'Seed,Packets\nBeans,3\nCarrots,2\n',
  'Letter to the neighbours about the new fence and the old pear tree.txt': 'Dear neighbours,\n',
  'Report #3.html': '<h1>Report</h1><p>All beds are dug.</p>\n',
};

const MANY = 60;

/**
 * The notes grow steadily: the first repeats its word once, the second 41 times and the sixtieth
 * 2361 times.
 */
function notes(count: number): [string, string][] {
  return Array.from({ length: count }, (_, at) => [
    `Bed ${at + 1}.md`,
    `# Bed ${at + 1}\n\n${'Beans. '.repeat(at * 40 + 1)}\n`,
  ]);
}

export const files: Show = {
  words: ['files'],
  about: 'makes five files, which stand as cards under the answer, or as many as you say',
  example: 'make some files',
  async run(steps, { words }) {
    // No number, or a zero, gives 0 and thereby the five fixed files; “90 files” is cut to 60.
    const wanted = Math.min(MANY, Number(/\d+/.exec(words)?.[0] ?? 0));
    const folder = join(steps.workdir, FOLDER);
    mkdirSync(folder, { recursive: true });
    const picture = Buffer.from(paintedPicture(120, 480, 320), 'base64');
    const some: [string, string | Buffer][] = [...Object.entries(TEXTS), ['Beds.png', picture]];
    for (const [name, content] of wanted > 0 ? notes(wanted) : some) {
      const path = join(folder, name);
      // The picture is a buffer, so its content is left empty in the input that is shown; the
      // bytes themselves go to the disk below.
      const input = { file_path: path, content: typeof content === 'string' ? content : '' };
      await steps.callTool('Write', input, 'none', ({ id }) => {
        writeFileSync(path, content);
        // The size is counted in bytes, which works for text and buffer alike, and the id ties the
        // file to its tool call.
        steps.reportFile(path, id, Buffer.byteLength(content));
        return { output: `${name} was written.` };
      });
    }
    await steps.say('All is ready for the spring.');
  },
};
