/** Requests that wait on the machine as cards, each with a page of its own. */

import type { Show } from '../show';
import type { AgentSteps } from '../steps';
import { secret } from './secrets';

export const approval: Show = {
  words: ['approve', 'approval', 'card page'],
  about: 'parks a command until you approve it on its page',
  example: 'wait for my approval',
  async run(steps) {
    const outcome = await steps.runParked('ls -la', 'I want to see what lies in this folder.');
    if (!outcome) return;
    const { isError, denied } = outcome;
    if (denied !== undefined) return steps.say(denied ? `I left it. You said: “${denied}”` : 'I left it.');
    await steps.say(isError ? 'The command failed.' : 'Thank you. The output is above.');
  },
};

type Sensitive = {
  title: string;
  rationale?: string;
  options?: { id: string; label: string }[];
  fact: Record<string, unknown>;
  withinMs?: number;
  done: string;
  left: string;
};

async function confirm(steps: AgentSteps, { done, left, ...request }: Sensitive): Promise<void> {
  const answer = await steps.askByCard({ kind: 'confirm', ...request });
  if (!answer) return;
  const { choiceIds, note } = answer;
  if (choiceIds.includes('confirm')) return steps.say(done);
  await steps.say(note ? `${left} You said: “${note}”` : left);
}

export const payment: Show = {
  words: ['confirm', 'buy'],
  about: 'asks you to confirm a payment, with a file to look at first',
  example: 'buy the seeds',
  run: (steps) =>
    confirm(steps, {
      title: 'Order the seeds for spring?',
      fact: {
        category: 'money',
        risk: 'high',
        target: 'Hazel Seeds',
        amount: 12.5,
        currency: 'EUR',
        details: 'Tomatoes, climbing beans and early carrots',
        attachments: ['todo.md', 'order.pdf'].map((name) => ({
          path: `${steps.workdir}/${name}`,
          size: 212,
        })),
      },
      done: 'Ordered. They arrive within the week.',
      left: 'Not ordered.',
    }),
};

export const outbound: Show = {
  words: ['invite', 'outbound'],
  about: 'asks before it sends something to other people',
  example: 'invite the neighbours',
  run: (steps) =>
    confirm(steps, {
      title: 'Send the invitation to the neighbours?',
      rationale: 'The harvest party is on Saturday.',
      fact: {
        category: 'outbound',
        target: 'hazel@example.test, ivo@example.test',
        details: 'Dear neighbours, come to our harvest party on Saturday at four. Bring a spoon.',
      },
      done: 'The invitation is on its way.',
      left: 'Nobody was invited.',
    }),
};

export const irreversible: Show = {
  words: ['erase', 'irreversible'],
  about: 'asks before it does what can’t be undone',
  example: 'erase the old photos',
  run: (steps) =>
    confirm(steps, {
      title: 'Erase 214 photos for good?',
      rationale: 'The disk is nearly full.',
      options: [
        { id: 'reject', label: 'Keep' },
        { id: 'confirm', label: 'Erase' },
      ],
      fact: { category: 'irreversible', risk: 'high', target: `${steps.home}/Photos/2019` },
      done: 'They are gone. (They never existed.)',
      left: 'All photos are still there.',
    }),
};

const DOOR_WAITS_MS = 2 * 60_000;

export const device: Show = {
  words: ['unlock', 'device'],
  about: 'asks to use a device, for two minutes; put it aside and you can ask for it again',
  example: 'unlock the greenhouse',
  run: (steps) =>
    confirm(steps, {
      title: 'Unlock the greenhouse?',
      fact: { category: 'device', target: 'Greenhouse door', details: 'Open for ten minutes' },
      withinMs: DOOR_WAITS_MS,
      done: 'The door is open.',
      left: 'The door stays shut.',
    }),
};

export const suggestion: Show = {
  words: ['suggest', 'suggestion'],
  about: 'suggests something that you may take or leave',
  example: 'suggest something',
  async run(steps) {
    const answer = await steps.askByCard({
      kind: 'suggestion',
      title: 'Water the beans every evening?',
      rationale: 'It will stay dry until Sunday.',
      options: [
        { id: 'dismiss', label: 'No, thanks' },
        { id: 'accept', label: 'Every evening' },
      ],
      fact: {},
    });
    if (!answer) return;
    await steps.say(answer.choiceIds.includes('accept') ? 'I remind you at seven.' : 'As you like.');
  },
};

async function handOver(steps: AgentSteps, title: string, fact: Record<string, unknown>): Promise<void> {
  const what = { what: title, sessionId: steps.turn.sessionId, ...fact };
  const answer = await steps.askByCard({ kind: 'handoff', title, fact: what });
  if (!answer) return;
  const { choiceIds, note } = answer;
  if (!choiceIds.includes('decline')) return steps.say('Thank you. I take it from here.');
  await steps.say(note ? `Then we leave it. You said: “${note}”` : 'Then we leave it.');
}

export const handover: Show = {
  words: ['handover', 'hand over', 'takeover'],
  about: 'hands a step over to you that it can’t do itself',
  example: 'handover',
  run: (steps) =>
    handOver(steps, 'Sign in to the seed shop', {
      reason: 'The shop wants to see a person.',
      targetId: 'seed-shop',
      takeover: [{ kind: 'local' }],
    }),
};

export const verification: Show = {
  words: ['verify', 'verification'],
  about: 'hands a step over to you that needs a code',
  example: 'verify the order',
  run: (steps) =>
    handOver(steps, 'Confirm the order with a code', {
      reason: 'The shop has sent six digits to your phone.',
      codeLabel: 'Code from the message',
      timeoutSecs: 600,
    }),
};

const PILE = [payment, outbound, irreversible, secret, suggestion, handover, verification];

export const pile: Show = {
  words: ['cards', 'pile'],
  about: 'asks for many things at once, in cards of every kind',
  example: 'cards',
  async run(steps, message) {
    await Promise.all(PILE.map((show) => show.run(steps, message)));
  },
};
