/*
 * Answers with a link to a plugin's page, and names the machine and the session in the query so
 * that the page can be tied to this conversation.
 */
import type { Show } from '../show';

export const publicPage: Show = {
  words: ['report'],
  about: 'links a page of a plugin that reads the conversation, once you allow it',
  example: 'show me a report',
  async run(steps) {
    const query = new URLSearchParams({
      machineId: steps.machineId,
      pluginId: 'garden-journal',
      pageId: 'report',
      sessionId: steps.sessionId,
    });
    await steps.say(
      `The Garden Journal has [a report on this conversation](norvo://public-plugin-page?${query}). It opens in the desktop app, with the plugin installed: an empty conversation offers it with “Begin a journal”.`,
    );
  },
};
