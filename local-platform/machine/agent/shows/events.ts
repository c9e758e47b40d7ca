/** Events from outside, which the machine's connectors bring in. */
import { MAIL } from '../../mailbox';
import type { Show } from '../show';

/**
 * Wraps a payload as JSON in the tag that the `incoming` show looks for in a prompt. The source is
 * inserted as it is, so it must not contain a double quote.
 */
const event = (source: string, payload: unknown) =>
  `<external-source-event source="${source}">${JSON.stringify(payload)}</external-source-event>`;

export const mail: Show = {
  words: ['mail', 'email', 'e-mail'],
  about: 'receives a mail, whose whole text you can read',
  example: 'check the mail',
  async run(steps) {
    // The instruction stands before the tag and a blank line parts them, so the event itself holds
    // nothing but the mail.
    steps.receive(`New mail. Answer only what needs an answer.\n\n${event('work-email', MAIL)}`);
    await steps.say('The seeds are on their way. Nothing to do for you.');
  },
};

export const chatEvent: Show = {
  words: ['chat event', 'event'],
  about: 'hears something in a chat channel',
  example: 'wait for an event',
  async run(steps) {
    const message = { channel: 'garden', senderNick: 'Ash', text: 'Who has the long ladder?' };
    // This event arrives without any words around it.
    steps.receive(event('garden-chat', message));
    await steps.say('Ash asks for the ladder. It stands behind the shed.');
  },
};
