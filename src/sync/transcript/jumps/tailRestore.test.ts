/*
 * Sends restore requests at chosen times against a pending jump and records which handlers ran.
 */
import { expect, test } from 'vitest';
import { peekMessageJump, requestMessageJump } from './messageJump';
import {
  requestSessionTailRestore,
  setSessionTailVisibleHandler,
  subscribeSessionTailRestore,
} from './tailRestore';

test('an opened conversation goes to its end, unless it was just opened at a message', () => {
  const calls: string[] = [];
  setSessionTailVisibleHandler((sessionId) => {
    calls.push(`visible ${sessionId}`);
    throw new Error('broken');
  });
  // The first listener throws, and the second must be called regardless.
  const ends = [
    subscribeSessionTailRestore('a', () => {
      throw new Error('broken');
    }),
    subscribeSessionTailRestore('a', () => calls.push('restored')),
  ];

  requestMessageJump('a', 'm', 0);
  // The jump was filed at 0, so at 10,000 its 20,000 ms hold still blocks the restore; at 25,000
  // it no longer does.
  requestSessionTailRestore('a', 10_000);
  requestSessionTailRestore(' ', 25_000);
  expect(calls).toEqual([]);
  requestSessionTailRestore(' a ', 25_000);
  expect([calls, peekMessageJump('a')]).toEqual([['visible a', 'restored'], null]);

  for (const end of ends) end();
  requestSessionTailRestore('a');
  expect(calls).toEqual(['visible a', 'restored', 'visible a']);
});
