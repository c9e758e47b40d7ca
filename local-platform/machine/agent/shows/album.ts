import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { paintedPicture } from '../../transcript/picture';
import type { Show } from '../show';

const HOURS = [6, 8, 10, 12, 14, 16, 18, 20];
/** Larger than a client's thumbnail. */
const SIZE = 480;

export const album: Show = {
  words: ['album'],
  about: 'paints a row of pictures into real files',
  example: 'make an album',
  async run(steps) {
    const folder = join(steps.workdir, 'album');
    await steps.showTool('Bash', { command: 'paint --every 2h album/' }, `${HOURS.length} pictures`);
    mkdirSync(folder, { recursive: true });
    for (const hour of HOURS) {
      const path = join(folder, `sky-${hour}.png`);
      writeFileSync(path, Buffer.from(paintedPicture(hour * 20, SIZE), 'base64'));
      steps.write({ type: 'image', image_path: path });
    }
    await steps.say('That is the sky over the garden, from morning to evening.');
  },
};
