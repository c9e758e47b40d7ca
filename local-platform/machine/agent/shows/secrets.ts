/** Requests for secrets, which reach the machine sealed and never appear in a conversation. */
import type { SecretRequest } from '../../secretPrompts';
import type { Show } from '../show';
import type { AgentSteps } from '../steps';

/**
 * The request on the card and the sentence of thanks both use this name, so the user is told the
 * very name under which the value was asked for.
 */
const VAULT_NAME = 'weather-station-password';

/** A card keeps the request until it is answered, and the vault keeps the value. */
export const secret: Show = {
  words: ['secret', 'password'],
  about: 'asks for a password that it keeps in the vault',
  example: 'password, please',
  async run(steps) {
    const label = 'Password of the weather station';
    const purpose = 'To read how much it has rained';
    // The sink tells where the value goes. The answer is used only for its choice ids, and the
    // value itself is never read here.
    const answer = await steps.askByCard({
      kind: 'secret',
      title: label,
      rationale: purpose,
      fact: { sink: 'vault', name: VAULT_NAME, label, purpose },
    });
    // Without an answer there is nothing to thank for or to regret, so the show ends without a
    // word.
    if (!answer) return;
    await steps.say(
      answer.choiceIds.includes('decline')
        ? 'Then I look out of the window instead.'
        : `Thank you. The vault has it as **${VAULT_NAME}**. I can use it, but have not seen it.`,
    );
  },
};

/**
 * The requests that bypass the vault share this path. It waits for the outcome and says one
 * sentence for each way it can end. A refusal may carry a reply, which is quoted; an empty one
 * gets the standard sentence.
 */
async function askFor(steps: AgentSteps, request: SecretRequest): Promise<void> {
  const { label } = request;
  const outcome = await steps.askSecret(request);
  switch (outcome.kind) {
    case 'received':
      // Only the length of the secret is used here: a PIN of four digits appears as four dots.
      return steps.say(
        `**${label}** has arrived: ${'•'.repeat(outcome.length)}. That is all I can see of it.`,
      );
    case 'declined':
      return steps.say(
        outcome.reply ? `You wrote: “${outcome.reply}”` : `Then I go on without the ${label}.`,
      );
    case 'expired':
      return steps.say('Time is up, so I leave it.');
    case 'withdrawn':
      return steps.say(`I no longer need the ${label}.`);
  }
}

const PIN: SecretRequest = { label: 'PIN of the garden gate', purpose: 'To let the seed delivery in' };
const SAFE: SecretRequest = { label: 'Code of the seed safe', purpose: 'To count the seeds' };
const RADIO: SecretRequest = { label: 'Password of the radio', purpose: 'To hear the forecast' };

export const pin: Show = {
  words: ['pin', 'one-time secret'],
  about: 'asks for a PIN that is used once and kept nowhere',
  example: 'a PIN, please',
  run: (steps) => askFor(steps, PIN),
};

export const severalSecrets: Show = {
  words: ['secrets', 'passwords'],
  about: 'asks for three secrets at once',
  example: 'passwords, please',
  async run(steps) {
    // All three requests are open at the same time, and each gets its sentence as soon as it is
    // settled, in whatever order that happens. The show ends when the last one is done.
    await Promise.all([PIN, SAFE, RADIO].map((request) => askFor(steps, request)));
  },
};

const WITHDRAWN_AFTER_MS = 15_000;

export const withdrawnSecret: Show = {
  words: ['forget it', 'withdraw', 'withdrawn'],
  about: 'asks for a PIN, and takes the request back after fifteen seconds',
  example: 'withdraw a request',
  // The copy adds the time limit to this request alone. `PIN` is shared with two other shows and
  // must stay without one.
  run: (steps) => askFor(steps, { ...PIN, withdrawAfterMs: WITHDRAWN_AFTER_MS }),
};

export const secretElsewhere: Show = {
  words: ['rain gauge', 'gauge'],
  about: 'has a thread ask for a secret, so that a notice tells you of it here',
  example: 'read the rain gauge',
  async run(steps) {
    // The second text is the example of `pin`, word for word, so that the new thread asks for that
    // PIN. Reword the two together.
    await steps.dispatch('Read the rain gauge', 'a PIN, please');
    await steps.say('A thread of its own reads it. A notice tells you what it needs.');
  },
};
