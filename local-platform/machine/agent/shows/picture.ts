/*
 * Plays a picture tool that works in the background: it reports the start at once, logs each layer
 * after a pause, then saves the image and shows it. One run id ties the tool result, the log and
 * the file name together.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { logRun } from '../../files/runLogs';
import { paintedPicture } from '../../transcript/picture';
import type { Show } from '../show';

const SIZE = { width: 960, height: 640 };
const LAYERS = ['the sky', 'the hills', 'the sun'];
const LAYER_MS = 400;

export const picture: Show = {
  words: ['picture', 'image', 'paint'],
  about: 'paints a picture in the background, whose log tells when it is done',
  example: 'paint a picture',
  async run(steps) {
    const runId = `paint-${steps.now()}`;
    const prompt = 'The sky over the garden, with hills and the sun';
    logRun(steps.home, runId, `painting: ${prompt}`);
    await steps.showTool('generate_image', { prompt }, { run_id: runId, status: 'started' });
    for (const layer of LAYERS) {
      await steps.wait(LAYER_MS);
      logRun(steps.home, runId, `${layer} is done`);
    }
    const path = join(steps.workdir, `${runId}.png`);
    // The painter returns base64 text, which this encoding turns back into bytes. The remainder
    // keeps its first argument between 0 and 359.
    writeFileSync(path, paintedPicture(steps.now() % 360, SIZE.width, SIZE.height), 'base64');
    logRun(steps.home, runId, `saved image: ${path}`);
    steps.write({ type: 'image', image_path: path });
    await steps.say('I have painted the sky over the garden.');
  },
};
