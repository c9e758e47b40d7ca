/*
 * Makes tool calls with ready-made outputs, so that clients have calls of many shapes to display.
 * `tools` writes a picture, shows the list from `callsIn` one call at a time, and then adds two
 * calls that fail and one that needs permission. `hugeInputs` makes two calls with extreme inputs,
 * both of which ask first. A refusal comes back as `denied` in the outcome, and the closing line
 * of either show depends on it.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { paintedPicture } from '../../transcript/picture';
import type { Show } from '../show';
import type { AgentSteps } from '../steps';

/**
 * The order is that of the parameters of `showTool`.
 */
type Call = [name: string, input: Record<string, unknown>, output: unknown];

const SCREEN = 'screen.png';
/**
 * Used both to paint the picture and to report the screen's size, so that the two agree.
 */
const SCREEN_SIZE = 320;

/**
 * Travels as JSON in a fenced block within the output of `show_panel`.
 */
const RESOURCE = {
  mimeType: 'text/html',
  uri: 'ui://garden/moisture',
  title: 'Soil moisture',
  text: '<!doctype html><title>Soil moisture</title><body style="font:16px sans-serif"><p>North bed: <b>wet</b></p><p>South bed: <b>dry</b></p></body>',
};

/** One call of each tool that no other show makes. */
function callsIn({ workdir }: AgentSteps): Call[] {
  // The file calls tell one story about this path, but nothing is read or written there.
  const path = join(workdir, 'beds.md');
  // The path has to be that of the picture which `run` writes, because three of the calls below
  // refer to it.
  const screen = {
    type: 'screenshot',
    image_path: join(workdir, SCREEN),
    screen_size: [SCREEN_SIZE, SCREEN_SIZE],
  };
  return [
    ['Read', { file_path: path }, '# Beds\n\nNorth: beans\nSouth: nothing yet'],
    ['LS', { path: workdir }, 'beds.md\ntodo.md'],
    [
      'Write',
      { file_path: path, content: '# Beds\n\nNorth: beans\nSouth: carrots\n' },
      'The file was written.',
    ],
    [
      'MultiEdit',
      {
        file_path: path,
        edits: [
          { old_string: 'North: beans', new_string: 'North: climbing beans' },
          { old_string: 'carrots', new_string: 'early carrots', replace_all: true },
        ],
      },
      'Two edits were made.',
    ],
    ['WebSearch', { query: 'when to sow carrots' }, 'March to July, in loose soil.'],
    ['session_history', { query: 'carrots' }, 'Nothing was said of carrots before.'],
    [
      'browser',
      { command: 'open', args: { url: 'https://garden.example/carrots' } },
      { data: { title: 'Carrots', url: 'https://garden.example/carrots' } },
    ],
    ['computer_use', { action: 'click', coordinate: [120, 80] }, 'Clicked.'],
    ['phone_use', { action: 'type', text: 'Buy seeds' }, 'Typed.'],
    ['screenshot', {}, screen],
    [
      'describe_image',
      { file_path: screen.image_path, question: 'What is on it?' },
      'An evening sky over a garden.',
    ],
    ['generate_image', { prompt: 'The garden in June' }, { image_path: screen.image_path }],
    ['skill', { operation: 'activate', id: 'gardening' }, 'The skill is active.'],
    ['schedule_task', { prompt: 'Water the south bed', cron: '0 7 * * *' }, 'Every day at 7.'],
    ['runs', { op: 'list' }, 'No background runs.'],
    ['send_to_thread', { title: 'Seeds', text: 'Do we have carrots?' }, 'Sent.'],
    ['mcp__garden_sensors__read_all', { beds: ['north', 'south'] }, { north: 0.8, south: 0.1 }],
    [
      'mcp__garden_sensors__show_panel',
      {},
      `The panel is open.\n\`\`\`mcp-ui-resource\n${JSON.stringify(RESOURCE)}\n\`\`\``,
    ],
    ['water_bed', { bed: 'south', litres: 12 }, { opened: true, litres: 12 }],
  ];
}

export const tools: Show = {
  words: ['tools', 'tool'],
  about: 'calls every tool it has, one of which fails and one of which you may refuse',
  example: 'show me your tools',
  async run(steps) {
    // The picture has to exist before the calls that name it are shown. The remainder is between 0
    // and 359, so the picture can differ from run to run: a time of 725 gives 5.
    writeFileSync(join(steps.workdir, SCREEN), paintedPicture(steps.now() % 360, SCREEN_SIZE), 'base64');
    for (const [name, input, output] of callsIn(steps)) await steps.showTool(name, input, output);
    // An outcome with `isError` is returned and not thrown, so the show goes on after it.
    await steps.callTool('Read', { file_path: join(steps.workdir, 'shed.md') }, 'none', () => ({
      output: 'There is no such file.',
      isError: true,
    }));
    // The same kind of failure, but with the message wrapped in a tag.
    await steps.callTool('water_bed', { bed: 'north' }, 'none', () => ({
      output: '<tool_use_error>The north bed is wet already.</tool_use_error>',
      isError: true,
    }));
    // “each-time” asks even if the permission mode lets other calls pass. After a refusal the
    // callback doesn't run, and if the user aborts, the turn ends here without the closing line.
    const { denied } = await steps.callTool(
      'clear_bed',
      { bed: 'north', keep: ['beans'] },
      'each-time',
      () => ({
        output: 'The bed is empty but for the beans.',
      }),
    );
    // A refusal without a reason gives an empty text, so only `undefined` means that the call was
    // allowed.
    await steps.say(denied === undefined ? 'Those are my tools.' : 'Then the north bed stays as it is.');
  },
};

const DEPTH = 3000;
const LONG_CHARS = 5_000_000;

/** Inputs that no person would read. They must not stop the app from showing the rest. */
export const hugeInputs: Show = {
  words: ['huge'],
  about: 'calls tools with an input that is nested without end, and with one of megabytes',
  example: 'a huge input',
  async run(steps) {
    // Builds the nesting as text and parses it. A depth of 2 would give `{"in":{"in":1}}`.
    const nested = JSON.parse(`${'{"in":'.repeat(DEPTH)}1${'}'.repeat(DEPTH)}`);
    // The phrase has 10 characters, so 500,000 repeats make 5,000,000. The second call is made
    // even when the first was refused.
    const outcomes = [
      await steps.callTool('nested', nested, 'each-time', () => ({ output: nested })),
      await steps.callTool('long', { text: 'All beds. '.repeat(LONG_CHARS / 10) }, 'each-time', () => ({
        output: 'Read.',
      })),
    ];
    await steps.say(outcomes.some(({ denied }) => denied !== undefined) ? 'Less, then.' : 'That was a lot.');
  },
};
