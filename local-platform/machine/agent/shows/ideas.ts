/*
 * Hands over one fixed proposal and then says where to find it; the run ends without waiting for
 * the user's choice.
 */
import type { Show } from '../show';

export const idea: Show = {
  words: ['idea', 'ideas'],
  about: 'has an idea, which you can accept or turn down on the page of my ideas',
  example: 'have an idea',
  async run(steps) {
    steps.propose({
      title: 'Draw a map of the garden',
      rationale: 'You asked me for an idea, and with a map we would both know which bed is which.',
      minimalAction: 'Show me a diagram of the beds.',
    });
    await steps.say('I have one. You find it among my ideas.');
  },
};
