import { READY_PASSWORD } from '../../vault';
import type { Show } from '../show';

export const vault: Show = {
  words: ['vault'],
  about:
    'tells how to try the vault, or with “new” puts it away, so that you can create one or import the old one',
  example: 'a new vault',
  async run(steps, { words }) {
    const isPutAway = /\bnew\b/i.test(words) && steps.putVaultAway();
    await steps.say(
      [
        isPutAway
          ? 'The vault now counts as that of an earlier edition. Create a new one under **Passwords & keys** in the settings, or import the old one there in the desktop app.'
          : 'The vault of this computer is under **Passwords & keys** in the settings.',
        `The master password of the one that I came with is \`${READY_PASSWORD}\`.`,
        'A browser has to be paired first. It shows a code for the desktop app, whose address stands in the terminal where I was started.',
      ].join('\n\n'),
    );
  },
};
