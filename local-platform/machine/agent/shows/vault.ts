/*
 * Explains in one message where the vault is and how to try it, after putting it away if the user
 * asked for a new one.
 */
import { READY_PASSWORD } from '../../vault';
import type { Show } from '../show';

export const vault: Show = {
  words: ['vault'],
  about:
    'tells how to try the vault, or with “new” puts it away, so that you can create one or import the old one',
  example: 'a new vault',
  async run(steps, { words }) {
    // The order matters: the vault is put away only if “new” stands as a word of its own, so
    // “renew” leaves it alone. Without a vault the result is false, and the usual text follows.
    const isPutAway = /\bnew\b/i.test(words) && steps.putVaultAway();
    await steps.say(
      [
        isPutAway
          ? 'The vault now counts as that of an earlier edition. Create a new one under **Passwords & keys** in the settings, or import the old one there in the desktop app.'
          : 'The vault of this computer is under **Passwords & keys** in the settings.',
        `If it was there from the beginning, its master password is \`${READY_PASSWORD}\`.`,
        'A browser has to be paired first, and shows a code. Enter it in the desktop app or, for any other computer than the first, on the page “A new computer”. The terminal where I was started shows both addresses.',
        'A command can use a password that nobody sees: `run echo -n secret://vault/NAME | wc -c` counts its characters.',
      ].join('\n\n'),
    );
  },
};
