import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { paintedPicture } from '../../transcript/picture';
import type { Show } from '../show';

/** Each picture with its width and height. All but the smallest are larger than a client's thumbnail. */
const PICTURES: [name: string, width: number, height: number][] = [
  ['square', 480, 480],
  ['photo', 1500, 1000],
  ['portrait', 800, 1200],
  ['panorama', 3200, 480],
  ['long-page', 600, 3600],
  ['icon', 16, 16],
  ['line', 900, 12],
  ['morning', 1280, 720],
  ['noon', 1024, 768],
  ['evening', 720, 1280],
  ['night', 640, 480],
  ['large', 2000, 1500],
];
const HUE_STEP = 31;

export const album: Show = {
  words: ['album'],
  about: 'paints a dozen pictures of all shapes into real files',
  example: 'make an album',
  async run(steps) {
    const folder = join(steps.workdir, 'album');
    await steps.showTool('Bash', { command: 'paint --all-shapes album/' }, `${PICTURES.length} pictures`);
    mkdirSync(folder, { recursive: true });
    for (const [index, [name, width, height]] of PICTURES.entries()) {
      const path = join(folder, `${name}.png`);
      writeFileSync(path, paintedPicture(100 + index * HUE_STEP, width, height), 'base64');
      steps.write({ type: 'image', image_path: path });
    }
    await steps.say('That is the sky over the garden, from morning to evening.');
  },
};
