/*
 * Checks that requestReplyJump reports true only when the session's registered handler does.
 */
import { expect, test } from 'vitest';
import { registerReplyJump, requestReplyJump } from './replyJump';

test('a quote leads to its message only if a shown conversation handles the jump', () => {
  const endFirst = registerReplyJump('a', () => true);
  registerReplyJump('b', () => {
    throw new Error('broken');
  });
  expect(['a', 'b', 'c'].map((sessionId) => requestReplyJump(sessionId, 'm'))).toEqual([true, false, false]);
  expect(requestReplyJump('a', '')).toBe(false);

  const endSecond = registerReplyJump('a', () => true);
  // The first registration's cleanup finds a newer handler under 'a' and leaves it, so the next
  // request still succeeds.
  endFirst();
  expect(requestReplyJump('a', 'm')).toBe(true);
  endSecond();
  expect(requestReplyJump('a', 'm')).toBe(false);
});
