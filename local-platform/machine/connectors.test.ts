/*
 * Exercises the connectors through the requests that a client sends to a test machine, from
 * connecting and mounting to renaming, deleting and restarting. Each test gets a fresh machine and
 * session from the hooks, held in variables that the helpers read when they are called. Messages
 * are triggered by prompts, so a test waits until the session is idle before it reads the last
 * answer.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { Card } from './cards';
import { startTestMachine, type TestMachine } from './testMachine';

/**
 * The restart test assigns a new machine here, so that the helpers and afterEach use that one from
 * then on.
 */
let machine: TestMachine;
let session: string;

beforeEach(async () => {
  machine = await startTestMachine();
  session = await machine.newSession();
});
afterEach(() => machine.end());

type Row = Record<string, unknown>;
const ask = async (method: string, params = {}) =>
  (await machine.onMachine<{ data: Row[] }>(method, params)).data;
/**
 * String turns a missing message into the text "undefined", so that toContain fails with a
 * readable comparison.
 */
const lastWords = async (id = session) => String((await machine.items(id)).at(-1)?.message);
const send = async (words: string) => {
  await machine.send(session, words);
  await machine.idle(session);
};
const statusOf = async (source: string) =>
  (await ask('inbox-source-status')).find((status) => status.source === source);

it('connects what a prompt asks for, mounts it where the user says, and receives its messages there', async () => {
  // Not the helper, which would wait for idle: the card has to be answered first.
  await machine.send(session, 'Choose a plan: `norvo-host-cli inbox subscribe --template doorbell`');
  const { data } = await machine.waitForEvent(
    'daemon-notification',
    ({ channel, data }) => channel === 'card-updated' && JSON.stringify(data).includes('"created"'),
  );
  const { id } = (data as { card: Card }).card;
  const answer = { cardId: id, choiceIds: ['mount=A new persona'], note: null, actor: 'human' };
  await machine.onMachine('card-answer', answer);
  await machine.idle(session);
  // The list is sorted by creation time, so the connector just made comes last.
  const connector = (await ask('inbox-subscription-list')).at(-1);
  expect(connector).toMatchObject({ templateId: 'doorbell', displayName: 'My doorbell' });
  const mount = (await ask('inbox-source-sessions')).find(({ source }) => source === connector?.id);
  const home = String(mount?.sessionId);

  await send('an incoming message');
  expect(await lastWords()).toContain('has arrived');
  // The message is delivered to the new persona's session, which works apart from the one that
  // sent the prompt.
  await machine.idle(home);
  expect(await lastWords(home)).toContain('a parcel');
});

it('refuses messages while a connector is mounted nowhere, and receives none while it is paused', async () => {
  await send('an incoming message from the work email');
  // The work email is seeded without a mount, so its first message is counted as refused.
  expect(await statusOf('work-email')).toMatchObject({ unboundRejectedEvents: 1 });
  await machine.onMachine('inbox-disconnect-source', { source: 'work-email' });
  await send('an incoming message from the work email');
  expect(await lastWords()).toContain('is paused');
  await machine.onMachine('inbox-resume-source', { source: 'work-email' });
  // Mounting also clears the refused count, which is why the exact comparison at the end finds no
  // such fields.
  await machine.onMachine('inbox-bind-source', { source: 'work-email', sessionId: session });
  await send('an incoming message from the work email');
  expect(await lastWords()).toContain('The seeds');
  expect(await statusOf('work-email')).toEqual({ source: 'work-email', state: 'receiving' });
});

it('changes and deletes a connector only in the state that the client has seen, and keeps that over a restart', async () => {
  const source = 'garden-chat';
  const seen = async () =>
    (await machine.onMachine<{ data: Row }>('inbox-connector-delete-preflight', { source })).data;
  const expectedUpdatedAt = (await seen()).updatedAt;
  await machine.onMachine('inbox-connector-rename', { source, displayName: 'Shed', expectedUpdatedAt });
  // The rename has moved updatedAt on, so the value read before it no longer matches.
  await expect(machine.onMachine('inbox-connector-delete', { source, expectedUpdatedAt })).rejects.toThrow(
    'has changed',
  );
  await machine.onMachine('inbox-room-policy-set', { source, routeKey: '*', tier: 'smart' });
  expect(await machine.onMachine('inbox-rooms', { source })).toMatchObject({
    data: { fullGroupSupported: true, rooms: [{ capture: 'all', route: 'decision' }] },
  });
  // Read again, because the new room policy counts as a change too.
  const { updatedAt, sessionId } = await seen();
  const asSeen = { source, expectedUpdatedAt: updatedAt };
  // The chat is still mounted, and leaving out expectedSessionId claims that it is not.
  await expect(machine.onMachine('inbox-connector-delete', asSeen)).rejects.toThrow('mounted elsewhere');
  await machine.onMachine('inbox-connector-delete', { ...asSeen, expectedSessionId: sessionId });
  expect(await ask('inbox-source-sessions')).toEqual([]);

  const { store } = machine;
  await machine.end();
  machine = await startTestMachine({ store });
  // The store remembers that seeding is done, so the deleted garden chat does not come back.
  expect((await ask('inbox-subscription-list')).map(({ id }) => id)).toEqual(['work-email']);
});

it("connecting the plugin's account adds its notice board", async () => {
  expect(await statusOf('neighbours-board')).toBeUndefined();
  // The board has a status only while its plugin is both connected and enabled.
  await machine.onMachine('start-host-plugin-auth', { pluginId: 'neighbours' });
  expect(await statusOf('neighbours-board')).toMatchObject({ state: 'receiving' });
});
