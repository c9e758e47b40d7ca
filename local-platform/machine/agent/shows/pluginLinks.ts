/*
 * Writes a message with links that each name a machine, a plugin, an action and its parameters.
 */
import type { Show } from '../show';

const PLUGIN = 'garden-calendar';

export const pluginLinks: Show = {
  words: ['plugin', 'plugins'],
  about: 'writes links with which you have a plugin do something',
  example: 'what can plugins do?',
  async run(steps) {
    // The parameters are JSON inside one query value, `{}` when there are none. `URLSearchParams`
    // also encodes parentheses, quotes and spaces, so nothing in them can end the Markdown link
    // early.
    const link = (action: string, params = {}) =>
      `norvo-host://plugin-action?${new URLSearchParams({
        machine: steps.machineId,
        plugin: PLUGIN,
        action,
        params: JSON.stringify(params),
      })}`;
    await steps.say(
      [
        'The Garden Calendar can do this for you:',
        `- [Show the schedule](${link('schedule')})`,
        `- [Open the first day of spring](${link('open', { day: '2030-03-20' })}), in its own app or else in the browser`,
        'It has to be installed first: an empty thread offers it with “Plan the season”.',
        'The Garden Journal has a page of its own. There, “Begin a journal” installs it.',
      ].join('\n'),
    );
  },
};
