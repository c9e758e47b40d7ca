/*
 * Takes the word “off” as the wish to turn the laptop off, and anything else as on. The result of
 * `switchLaptop` decides whether success or an unreachable laptop is reported.
 */
import type { Show } from '../show';

export const laptop: Show = {
  words: ['laptop'],
  about: 'turns your second computer on, or with “off” off, so that you see how the app copes',
  example: 'turn the laptop on',
  async run(steps, { words }) {
    const on = !/\boff\b/i.test(words);
    const isSwitched = await steps.switchLaptop(on);
    await steps.say(
      isSwitched
        ? `The laptop is ${on ? 'on. Its conversations are among yours' : 'off. What it had stays on it'}.`
        : 'I cannot reach the laptop from here. Only the main computer of the account that came with the platform can.',
    );
  },
};
