/*
 * Works through 20 rounds of 3 seconds, one minute in all. After each wait it takes a waiting
 * message and repeats it; a thought comes in every fifth round, unless a message came in that
 * round.
 */
import type { Show } from '../show';

const ROUNDS = 20;
const ROUND_MS = 3000;

export const long: Show = {
  words: ['long'],
  about: 'takes a minute; stop it, or write while it works and it listens',
  example: 'take long',
  async run(steps) {
    await steps.say('This will take about a minute. Stop me, or tell me something on the way.', {
      interim: true,
    });
    for (let round = 1; round <= ROUNDS; round += 1) {
      await steps.wait(ROUND_MS);
      const said = steps.takeMessage();
      if (said) await steps.say(`Noted while I work: “${said.words}”`, { interim: true });
      else if (round % 5 === 0) await steps.think(`That was part ${round} of ${ROUNDS}.`);
    }
    await steps.say('That was the long way. I am done.');
  },
};
