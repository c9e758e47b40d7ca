import { paintedPicture } from '../../transcript/picture';
import type { Show } from '../show';

const SIZE = 96;

export const picture: Show = {
  words: ['picture', 'image', 'paint'],
  about: 'sends a small picture',
  example: 'paint a picture',
  async run(steps) {
    await steps.say('I have painted the sky over the garden:');
    steps.picture(paintedPicture(steps.now() % 360, SIZE));
  },
};
