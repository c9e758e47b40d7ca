/*
 * Fills the disk through `steps` first, then tells the user where to clean it up.
 */
import type { Show } from '../show';

export const disk: Show = {
  words: ['disk'],
  about: 'fills this computer’s disk with logs, so that you are warned and can clean up',
  example: 'fill the disk',
  async run(steps) {
    steps.fillDisk();
    await steps.say('The disk is almost full. You can clean it up on the storage page of the settings.');
  },
};
