import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { paintedScreen } from '../../transcript/picture';
import type { Show } from '../show';
import type { AgentSteps } from '../steps';

const SCREEN = { width: 1280, height: 800 };
const PHONE = { width: 390, height: 844 };

/** Saves a screenshot as a file of the conversation. */
function capture(steps: AgentSteps, name: string, { width, height }: { width: number; height: number }) {
  // A second capture under the same name replaces the first, so each show uses names of its own:
  // `screen`, `page`, `desktop` and `phone`.
  const path = join(steps.workdir, `${name}.png`);
  writeFileSync(path, paintedScreen(steps.now() % 360, width, height), 'base64');
  return path;
}

/**
 * The size must be the one that the picture was painted with, so callers pass the same constant to
 * both functions.
 */
const screenshotOf = (path: string, { width, height }: { width: number; height: number }) => ({
  type: 'screenshot',
  image_path: path,
  screen_size: [width, height],
});

export const screenshot: Show = {
  words: ['screenshot'],
  about: 'takes a picture of its screen and describes it',
  example: 'take a screenshot',
  async run(steps) {
    const path = capture(steps, 'screen', SCREEN);
    await steps.showTool('screenshot', {}, screenshotOf(path, SCREEN));
    // The sentence is repeated thirty times to make a long result; `trim` takes off the last
    // space.
    await steps.showTool(
      'describe_image',
      { file_path: path, question: 'What is on the screen?' },
      'A window with a list at its left and lines of text beside it. '.repeat(30).trim(),
    );
    await steps.say('My screen shows a window with a list and some text.');
  },
};

const PAGE = { title: 'Seeds for spring', url: 'https://garden.example/seeds' };

export const browse: Show = {
  words: ['browse', 'browser'],
  about: 'looks something up in its browser',
  example: 'browse for seeds',
  async run(steps) {
    // Each command answers with JSON as text, in an envelope with `ok` and `data`, unlike the
    // screenshots above, which are handed over as objects.
    const command = (name: string, args: Record<string, unknown>, data: unknown) =>
      steps.showTool('browser', { command: name, args }, JSON.stringify({ ok: true, data }));
    // The commands run inside this callback, one after the other, and the closing sentence waits
    // until it has finished.
    await steps.browse(PAGE, async () => {
      await command('open', { url: PAGE.url }, PAGE);
      await command('tabs', {}, [
        PAGE,
        { title: 'Weather', url: 'https://weather.example/' },
        { title: 'Beans', url: 'https://garden.example/beans' },
      ]);
      await command(
        'semantic-snapshot',
        { depth: 3 },
        {
          snapshotId: 'snap-7',
          stats: { nodeCount: 512 },
          nodes: Array.from({ length: 8 }, (_, row) => ({ id: row, role: 'listitem', name: `Seed ${row}` })),
        },
      );
      await command('screenshot', {}, { path: capture(steps, 'page', SCREEN) });
    });
    await steps.say('There are beans, carrots and radishes to be had.');
  },
};

export const computer: Show = {
  words: ['computer'],
  about: 'works a computer and a phone by their screens',
  example: 'use the computer',
  async run(steps) {
    const path = capture(steps, 'desktop', SCREEN);
    await steps.showTool('computer_use', { action: 'screenshot' }, screenshotOf(path, SCREEN));
    await steps.showTool('computer_use', { action: 'click', coordinate: [420, 260] }, 'Clicked at 420, 260.');
    // The count in the result is fixed text, and five only because “beans” has five letters.
    await steps.showTool('computer_use', { action: 'type', text: 'beans' }, 'Typed 5 characters.');
    const phonePath = capture(steps, 'phone', PHONE);
    await steps.showTool('phone_use', { action: 'snapshot' }, screenshotOf(phonePath, PHONE));
    await steps.say('I have looked for beans on both.');
  },
};
