/*
 * Checks which conversations count as earlier ones, and where that list is split into hidden and
 * visible.
 */
import { expect, test } from 'vitest';
import { continuedFromChain, splitContinuedFrom } from './continuationChain';

const chain = ['a', 'b', 'c', 'd'];

// In the second row "a" is first in its own chain and so continues nothing there; the fallback
// chain is then searched.
test.each([
  [{ sessionId: 'c', chain }, ['a', 'b']],
  [{ sessionId: 'a', chain, fallbackChain: ['z', 'a'] }, ['z']],
  [{ sessionId: 'a', chain: ['a'], fallbackChain: null }, []],
  [{ sessionId: '', chain: ['a', ''] }, []],
])('%j continues %j', (input, earlier) => {
  expect(continuedFromChain(input)).toEqual(earlier);
});

// The later of the two boundaries wins: with "b" and a fresh start after "c", all three are
// hidden.
test.each<[string | null, string | null, string]>([
  [null, null, ' | a b c'],
  [null, 'b', 'a b | c'],
  ['c', 'a', 'a b | c'],
  ['b', 'c', 'a b c | '],
  ['d', null, 'a b c | '],
  ['elsewhere', null, ' | a b c'],
])('shown from %s, with a fresh start after %s: %s', (visibleFrom, freshEnd, split) => {
  const isFreshEnd = (id: string) => id === freshEnd;
  const { hidden, visible } = splitContinuedFrom({ sessionId: 'd', chain, visibleFrom, isFreshEnd });
  expect(`${hidden.join(' ')} | ${visible.join(' ')}`).toBe(split);
});
