/*
 * Checks that the key ignores the order of the parameters, which are sorted by name, but not the
 * machine.
 */
import { expect, test } from 'vitest';
import { sessionMessagesRequestKey } from './sessionMessagesRequestKey';

test('requests with the same parameters in another order share a key', () => {
  const key = sessionMessagesRequestKey('m', { sessionId: 'a', limit: 50 });
  expect(sessionMessagesRequestKey('m', { limit: 50, sessionId: 'a' })).toBe(key);
  expect(sessionMessagesRequestKey('n', { limit: 50, sessionId: 'a' })).not.toBe(key);
});
