/*
 * Lays the sample files out in a folder, reports each one with its size under the id of the tool
 * call, and then links the same samples in a message.
 */
import { statSync } from 'node:fs';
import { join } from 'node:path';
import { layOutSamples, sampleId, sampleNames } from '../../../samples';
import type { Show } from '../show';

const FOLDER = 'samples';

export const samples: Show = {
  words: ['samples'],
  about: 'brings a real file of each kind, as attachments and as files of the machine',
  example: 'show me the samples',
  async run(steps) {
    const folder = join(steps.workdir, FOLDER);
    await steps.callTool('Bash', { command: `ls ${FOLDER}` }, 'none', ({ id }) => {
      // The files have to be there before the loop, since `statSync` throws for a missing one.
      layOutSamples(folder);
      for (const name of sampleNames()) {
        steps.reportFile(join(folder, name), id, statSync(join(folder, name)).size);
      }
      return { output: sampleNames().join('\n') };
    });
    const links = sampleNames().map((name) => `[${name}](norvo-file://${sampleId(name)})`);
    await steps.say(
      ['These came with the message. The same files lie on the machine.', ...links].join('\n\n'),
    );
  },
};
