import { expect, test } from 'vitest';
import { sessionMessagesRequestKey } from './sessionMessagesRequestKey';

test('the order of the parameters makes no other request', () => {
  const key = sessionMessagesRequestKey('m', { sessionId: 'a', limit: 50 });
  expect(sessionMessagesRequestKey('m', { limit: 50, sessionId: 'a' })).toBe(key);
  expect(sessionMessagesRequestKey('n', { limit: 50, sessionId: 'a' })).not.toBe(key);
});
