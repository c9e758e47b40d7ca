import type { Show } from '../show';

const THREADS = [
  { name: 'Order seeds for the spring', folder: 'garden' },
  { name: 'Draw the beds to scale', folder: 'garden' },
  { name: 'Repair the watering script', folder: 'watering' },
  { name: 'What is a cold frame?', folder: '.norvo/chat' },
];

export const archive: Show = {
  words: ['archive'],
  about: 'puts some old conversations away, which you can restore or delete in the settings',
  example: 'archive what is old',
  async run(steps) {
    for (const { name, folder } of THREADS) steps.archiveThread(name, folder);
    await steps.say('Four conversations are in the archive now. The settings list them.');
  },
};
