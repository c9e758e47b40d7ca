/*
 * Has the agent's steps disturb the user's skills, and then tells where the result can be seen and
 * what updating will ask.
 */
import type { Show } from '../show';

export const skills: Show = {
  words: ['skills'],
  about: 'changes one of your skills by hand and leaves another half written, as the skills page then tells',
  example: 'disturb my skills',
  async run(steps) {
    steps.disturbSkills();
    await steps.say(
      'I have been at your skills. Their page now says what became of **Haiku**, and which one cannot be read. Update Haiku there, and you are asked before your copy is replaced.',
    );
  },
};
