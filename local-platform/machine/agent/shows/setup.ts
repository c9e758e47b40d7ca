/*
 * Tells how the agent runs, and on request sets what a client may change about it. The other show
 * writes an oversized prompt file for the project and then has it read.
 */
import type { ControlOutcome } from '../../agentSetup';
import type { Show } from '../show';

const CONTROLS: [word: RegExp, outcome: ControlOutcome, reply: string][] = [
  [/\blocked\b/i, 'unsupported', 'Nobody can change my model or my permissions now.'],
  [/\brestart\b/i, 'restart_required', 'A new model now waits for a restart of the conversation.'],
  [/\bfree\b/i, 'applied', 'My model and my permissions can be changed at any time again.'],
];

export const setup: Show = {
  words: ['setup'],
  about: 'tells how it runs; “setup locked”, “restart” and “free” decide what you can change',
  example: 'tell me your setup',
  async run(steps, message) {
    // The first match in the table wins, so “locked” beats “free” when both occur. Whole words
    // count: “unlocked” does not lock.
    const control = CONTROLS.find(([word]) => word.test(message.words));
    if (control) {
      steps.letClientsChange(control[1]);
      await steps.say(`${control[2]} You see it when you open a conversation anew.`);
    }
    // Said in either case, and after a change, so the description is made when the new rule is
    // already set.
    await steps.say(`This is how I run:\n\n${steps.describeSetup()}`);
  },
};

const PROMPT_FILE = 'PROJECT.md';
const RULE = '- Water the beds in the morning, and never in the midday sun.\n';
const RULES = 1500;

export const projectPrompt: Show = {
  words: ['project prompt'],
  about: 'writes a prompt file for the project that is too large; the desktop app tells you',
  example: 'write a project prompt',
  async run(steps) {
    // The rule has 62 characters with its line break, so 1500 of them and the heading make 93,014.
    // The file must be written before the next line has it read.
    await steps.writeFile(PROMPT_FILE, `# The garden\n\n${RULE.repeat(RULES)}`);
    steps.readProjectPrompt(PROMPT_FILE);
    await steps.say(`\`${PROMPT_FILE}\` now has a rule for every day. I only read its beginning.`);
  },
};
