/*
 * Checks that encoded notices come back as readable text, and that text which is no valid notice
 * passes through unchanged.
 */
import { expect, test } from 'vitest';
import { executorNotice, retryNotice, runtimeNoticeText } from './liveNotices';

// Delays below 1000 ms stay in milliseconds; longer ones become seconds, with a decimal only if
// needed. Missing counts become 0, and a null message becomes empty.
test.each([
  ['a plain text', 'a plain text'],
  [executorNotice('Out of credit'), 'Out of credit'],
  [executorNotice('Out of credit', true), 'Out of credit\n\nYou can fix this and try again.'],
  [
    retryNotice({ attempt: 2, max_attempts: 5, delay_ms: 1500, message: ' overloaded ' }),
    'The network request failed (overloaded). Retrying automatically (2/5) in 1.5 seconds…',
  ],
  [
    retryNotice({ attempt: 1, max_attempts: 3, delay_ms: 2000 }),
    'The network request failed. Retrying automatically (1/3) in 2 seconds…',
  ],
  [
    retryNotice({ delay_ms: 800, message: null }),
    'The network request failed. Retrying automatically (0/0) in 800 milliseconds…',
  ],
])('a notice tells a person what happened', (notice, text) => {
  expect(runtimeNoticeText(notice)).toBe(text);
});

test('a damaged notice is shown as it was received', () => {
  // One has lost its closing brace; the other keeps the 14-character prefix but names an unknown
  // kind.
  for (const damaged of [
    executorNotice('x').slice(0, -1),
    `${executorNotice('').slice(0, 14)}{"kind":"new"}`,
  ]) {
    expect(runtimeNoticeText(damaged)).toBe(damaged);
  }
});
