/*
 * Checks both steps that a message from a page goes through: acceptBridgeMessage decides whether
 * it is a call of that page at all, and resolveUserPageCall then works out the reply and the
 * conversation to open.
 */
import { expect, test } from 'vitest';
import { acceptBridgeMessage, makeBridgeNonce, resolveUserPageCall } from './userPageBridge';

test('only a marked call with an id is taken', () => {
  const nonce = makeBridgeNonce();
  expect(nonce).toMatch(/^[0-9a-f]{32}$/);
  const call = { __norvo: true, id: 'a', nonce, method: 'm', params: {} };
  // Each case changes one field of a call that is otherwise accepted, so a null can only come from
  // that field.
  const accept = (change: object) => acceptBridgeMessage({ ...call, ...change }, nonce);
  expect(accept({})).toEqual({ id: 'a', method: 'm', params: {} });
  // The 1 is truthy, but the mark has to be exactly true.
  for (const change of [{ nonce: makeBridgeNonce() }, { id: '' }, { id: 1 }, { __norvo: 1 }]) {
    expect(accept(change)).toBeNull();
  }
  // Text isn't parsed here; a message has to arrive as an object.
  expect(acceptBridgeMessage('{', nonce)).toBeNull();
});

const CONTEXT = { slug: 'mine', entryId: 'e', slot: 'nav-item' };

// What the context lacks reaches the page as null, not as a missing field.
test('a page learns where it was opened', () => {
  expect(resolveUserPageCall({ method: 'platform.entry.context', params: {} }, CONTEXT)).toEqual({
    reply: { success: true, data: { ...CONTEXT, message: null, sessionId: null } },
  });
});

// Spaces around the id are trimmed before the pattern is tested, and 128 characters are the most
// it takes. The number 5 would fit the pattern as text, but only a string is accepted from a page.
test.each([
  [' a:1 ', 'a:1'],
  ['x'.repeat(128), 'x'.repeat(128)],
  ['x'.repeat(129), undefined],
  ['a b', undefined],
  ['a/b', undefined],
  [5, undefined],
  [undefined, undefined],
])('a page that names the conversation %j opens %j', (session_id, opened) => {
  const answer = resolveUserPageCall({ method: 'platform.session.open', params: { session_id } }, CONTEXT);
  // A refused call has no openSession at all, so the app has nothing to open.
  expect(answer.openSession).toBe(opened);
  expect(answer.reply).toEqual(
    opened ? { success: true, data: { opened: true } } : { success: false, error: 'invalid session_id' },
  );
});

test('a page can ask for nothing else', () => {
  const { reply } = resolveUserPageCall({ method: 'platform.secureInput.prompt', params: {} }, CONTEXT);
  expect(reply).toEqual({ success: false, error: 'method not allowed: platform.secureInput.prompt' });
});
