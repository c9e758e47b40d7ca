/*
 * Adds the usage of 40 long model calls to the log, without calling a model.
 */
import type { Show } from '../show';

const CALLS = 40;

export const tokens: Show = {
  words: ['tokens'],
  about: 'calls its model again and again, so that today stands out in the usage that the settings show',
  example: 'use up tokens',
  async run(steps) {
    // Nothing is awaited here, so a stop takes effect only at `say`.
    for (let call = 0; call < CALLS; call++) steps.callModel();
    await steps.say(`I called my model ${CALLS} times. The usage page of the settings counts it.`);
  },
};
