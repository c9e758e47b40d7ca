/*
 * Streams a made-up thought and then an answer, both built around a topic taken from the message.
 */
import type { Show } from '../show';

export const thinking: Show = {
  words: ['think'],
  about: 'thinks before it answers',
  example: 'think about lunch',
  async run(steps, message) {
    // Takes everything after the first “about”, even across lines: “think about lunch” gives
    // “lunch”.
    const topic = /\babout\s+(.+)/is.exec(message.words)?.[1]?.trim() ?? 'nothing in particular';
    await steps.think(
      `The user wants me to think about ${topic}. There are two sides to it. On the one hand it can wait; on the ` +
        'other hand waiting has never made it smaller. I should weigh both and then say something short.',
    );
    await steps.say(`I have thought about ${topic}. It is worth doing, and a small start today is enough.`);
  },
};
