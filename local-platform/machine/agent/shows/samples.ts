import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { readSample, sampleNames } from '../../../samples';
import type { Show } from '../show';

const FOLDER = 'samples';

export const samples: Show = {
  words: ['samples'],
  about: 'brings a real file of each kind, as attachments and as files of the machine',
  example: 'show me the samples',
  async run(steps) {
    const folder = join(steps.workdir, FOLDER);
    mkdirSync(folder, { recursive: true });
    await steps.callTool('Bash', { command: `cp -r ~/samples ${FOLDER}` }, 'none', ({ id }) => {
      for (const name of sampleNames()) {
        const bytes = readSample(name) ?? Buffer.alloc(0);
        writeFileSync(join(folder, name), bytes);
        steps.tellOfFile(join(folder, name), id, bytes.length);
      }
      return { output: `${sampleNames().length} files` };
    });
    const links = sampleNames().map((name) => `[${name}](norvo-file://${encodeURIComponent(name)})`);
    await steps.say(
      ['These came with the message. The same files lie on the machine.', ...links].join('\n\n'),
    );
  },
};
