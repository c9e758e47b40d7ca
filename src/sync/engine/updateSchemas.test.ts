import { expect, test } from 'vitest';
import { ApiEphemeralUpdateSchema, ApiUpdateContainerSchema } from './updateSchemas';

const readBody = (body: object) =>
  ApiUpdateContainerSchema.safeParse({ id: 'u1', seq: 1, createdAt: 1, body }).data?.body;

const message = { id: 'm1', seq: 1, content: { t: 'encrypted', c: '…' }, createdAt: 1 };
const post = {
  t: 'new-feed-post',
  id: 'p1',
  body: { kind: 'text', text: 'hi' },
  cursor: '0-7',
  createdAt: 1,
};

test.each([
  ['a message', { t: 'new-message', sid: 's', message }, true],
  [
    'a message without its number',
    { t: 'new-message', sid: 's', message: { ...message, seq: undefined } },
    false,
  ],
  ['account settings set to null', { t: 'update-account', id: 'a', settings: null }, true],
  ['account settings without a value', { t: 'update-account', id: 'a', settings: { version: 3 } }, true],
  ['a feed post with a null repeat key', { ...post, repeatKey: null }, true],
  ['a feed post without a repeat key', post, false],
  ['a kind that nobody knows', { t: 'new-planet', id: 'x' }, false],
])('%s: %o is accepted: %s', (_, body, isAccepted) => {
  expect(readBody(body) !== undefined).toBe(isAccepted);
});

test('notices of machines keep what they bring beyond the known fields, the others do not', () => {
  const activity = { type: 'activity', id: 's', active: true, activeAt: 1, thinking: false };
  const notification = { type: 'daemon-notification', sourceMachineId: 'm', channel: 'c', extra: 1 };
  expect(ApiEphemeralUpdateSchema.parse({ ...activity, extra: 1 })).toEqual(activity);
  expect(ApiEphemeralUpdateSchema.parse(notification)).toEqual(notification);
  const call = { type: 'live-call', action: 'busy', callUuid: 'c', timestamp: 1 };
  expect(ApiEphemeralUpdateSchema.safeParse(call).success).toBe(false);
});
