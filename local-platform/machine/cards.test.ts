/*
 * Follows cards from the turn that raises them to their end: answered, expired and asked again, or
 * withdrawn. Requests go through onMachine as a client's would, while the words sent to the
 * session decide what the agent raises. A card's state is read back from the replies and lists,
 * and the effect on the turn from the last message of the conversation.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { Card } from './cards';
import { startTestMachine, type TestMachine } from './testMachine';

let machine: TestMachine;
let session: string;

beforeEach(async () => {
  machine = await startTestMachine();
  session = await machine.newSession();
});
afterEach(() => machine.end());

/** Makes the agent raise a card, and returns the card. */
async function raise(words: string): Promise<Card> {
  await machine.send(session, words);
  const { data } = await machine.waitForEvent(
    'daemon-notification',
    ({ channel, data }) => channel === 'card-updated' && JSON.stringify(data).includes('"created"'),
  );
  return (data as { card: Card }).card;
}

/**
 * Keeps the order of the reply, so the tests can check sorting as well as content.
 */
const list = async (filter: object) =>
  (await machine.onMachine<{ cards: Card[] }>('card-list', filter)).cards.map(({ id }) => id);
const lastWords = async () => String((await machine.items(session)).at(-1)?.message);

it('goes on without a card that was postponed, which is answered after a restart', async () => {
  const { id } = await raise('buy the seeds');
  await machine.onMachine('card-snooze', { cardId: id, mode: 'later', actor: 'human' });
  await machine.idle(session);
  // Shelving settles the outcome that the turn waits for, so the turn can finish while the card
  // stays pending.
  expect(await lastWords()).toContain('It can wait');
  expect(await list({ status: 'pending', includeLater: false })).toEqual([]);

  // The cards live in the store, so it is handed to the next machine. On starting, that machine
  // withdraws pending cards unless they are marked later, which is why this one survives.
  const { store } = machine;
  await machine.end();
  machine = await startTestMachine({ store });
  // The wobbaId filter also matches a card's own sessionId.
  expect(await list({ status: 'pending', wobbaId: session })).toEqual([id]);
  const answer = { cardId: id, choiceIds: ['confirm'], note: null, actor: 'human' };
  expect(await machine.onMachine('card-answer', answer)).toMatchObject({ status: 'answered', later: true });
  await machine.idle(session);
  // After the restart no turn waits for this card, so the answer has to reach the agent in a new
  // turn.
  expect(await lastWords()).toContain('Now that you have decided');
  await expect(machine.onMachine('card-answer', answer)).rejects.toThrow('no longer pending');
});

it('repeats a question that nobody answered in time', async () => {
  const { id } = await raise('unlock the greenhouse');
  await machine.onMachine('card-snooze', { cardId: id, untilMs: 1, actor: 'human' });
  await machine.waitForEvent('card-updated', ({ action }) => action === 'expired');
  // Expiry changes only the status and version. The later mark stays, so laterOnly still finds the
  // card.
  expect(await list({ status: 'expired', laterOnly: true })).toEqual([id]);
  // The reply holds the old card, now invalidated. The repeated question is a separate card with a
  // new id, which has to be looked up in the pending list.
  const { card } = await machine.onMachine<{ card: Card }>('card-refresh', { cardId: id, actor: 'human' });
  expect(card).toMatchObject({ id, status: 'invalidated' });
  const [again = ''] = await list({ status: 'pending' });
  expect(again).not.toBe(id);
  expect(await machine.onMachine('card-get', { cardId: again })).toMatchObject({
    title: card.title,
    later: true,
  });
});

it('withdraws a card with its turn, and lists the newest first, page by page', async () => {
  const first = await raise('verify the order');
  // Aborting the turn fires the signal given to raise, which withdraws the card.
  await machine.call(session, 'abort');
  expect(await machine.onMachine('card-get', { cardId: first.id })).toMatchObject({ status: 'withdrawn' });
  // Drops the first card's 'created' event from the record, so that it can't be taken for the
  // second card's.
  machine.sentEvents.length = 0;
  const second = await raise('suggest something');
  await machine.call(session, 'abort');
  const filter = { status: 'withdrawn', limit: 1 };
  // Two cards match and the limit is 1, so the first page ends at 1 and gives cursor '1'. The
  // second page covers 1 to 2, and with no card beyond 2 hasMore is false.
  const page = await machine.onMachine<{ nextCursor: string }>('card-list', filter);
  expect(page).toMatchObject({ cards: [{ id: second.id }], hasMore: true });
  expect(await machine.onMachine('card-list', { ...filter, cursor: page.nextCursor })).toMatchObject({
    cards: [{ id: first.id }],
    hasMore: false,
  });
});

it('takes back a request for a secret, and then takes no value for it', async () => {
  const place = { machineId: machine.machine.id, sessionId: session };
  await machine.send(session, 'withdraw a request');
  const { prompt } = await machine.waitForEvent(
    'secret-prompt-updated',
    ({ action }) => action === 'created',
  );
  const { id: promptId } = prompt as { id: string };
  expect(await machine.onMachine('secret-prompt-list')).toMatchObject({
    data: { prompts: [{ id: promptId }] },
  });
  // The agent takes the request back by itself in the same turn. Waiting for this event ensures
  // that the list is read after the withdrawal.
  await machine.waitForEvent('secret-prompt-updated', ({ action }) => action === 'withdrawn');
  expect(await machine.onMachine('secret-prompt-list')).toMatchObject({ data: { prompts: [] } });
  const begin = machine.onMachine('secret-prompt-begin', { ...place, promptId });
  await expect(begin).rejects.toThrow('already answered');
});
