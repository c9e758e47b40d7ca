/*
 * Announces each of two retries, waits 1.5 seconds after it, and ends by throwing, so about 3
 * seconds pass before the error.
 */
import type { Show } from '../show';
import { AgentFailure } from '../steps';

const RETRIES = 2;
const RETRY_MS = 1500;

export const failure: Show = {
  words: ['fail', 'error'],
  about: 'tries twice again and then fails with an error',
  example: 'fail, please',
  async run(steps, message) {
    await steps.say('I am trying to reach a place that does not answer.', { interim: true });
    for (let attempt = 1; attempt <= RETRIES; attempt += 1) {
      steps.stream({
        type: 'retry',
        attempt,
        max_attempts: RETRIES,
        delay_ms: RETRY_MS,
        message: 'connection refused',
      });
      await steps.wait(RETRY_MS);
    }
    // The second argument is true when a word begins with “soft”, as in “fail softly”.
    throw new AgentFailure('The place did not answer.', /\bsoft/i.test(message.words));
  },
};
