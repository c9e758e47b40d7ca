/** Requests that wait on the machine as cards, each with a page of its own. */
import type { Show } from '../show';

export const approval: Show = {
  words: ['approve', 'approval', 'card page'],
  about: 'parks a command until you approve it on its page',
  example: 'wait for my approval',
  async run(steps) {
    const { isError, denied } = await steps.runParked('ls -la', 'I want to see what lies in this folder.');
    if (denied !== undefined) return steps.say(denied ? `I left it. You said: “${denied}”` : 'I left it.');
    await steps.say(isError ? 'The command failed.' : 'Thank you. The output is above.');
  },
};

export const confirmation: Show = {
  words: ['confirm', 'buy'],
  about: 'asks you to confirm a payment, with a file to look at first',
  example: 'buy the seeds',
  async run(steps) {
    const { choiceIds, note } = await steps.confirm('Order the seeds for spring?', {
      category: 'money',
      risk: 'high',
      target: 'Hazel Seeds',
      amount: 12.5,
      currency: 'EUR',
      details: 'Tomatoes, climbing beans and early carrots',
      attachments: ['todo.md', 'order.pdf'].map((name) => ({ path: `${steps.workdir}/${name}`, size: 212 })),
    });
    if (choiceIds.includes('confirm')) return steps.say('Ordered. They arrive within the week.');
    await steps.say(note ? `Not ordered. You said: “${note}”` : 'Not ordered.');
  },
};
