// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { mergeSuggestions, moveSuggestion, type Suggestion } from './suggestionList';
import { useActiveSuggestions } from './useActiveSuggestions';

const rows = (...keys: string[]): Suggestion[] =>
  keys.map((key) => ({ key, text: key, component: () => null }));

test.each([
  ['a list that was empty', [], -1, ['a', 'b'], 0],
  ['another list as long', ['a', 'b'], 1, ['c', 'd'], 1],
  ['a shorter list', ['a', 'b', 'c', 'd'], 3, ['c', 'd'], 1],
  ['no list', ['a'], 0, [], -1],
])('the selection keeps its place in %s', (_what, before, selected, after, expected) => {
  const list = { suggestions: rows(...before), selected };
  expect(mergeSuggestions(list, rows(...after)).selected).toBe(expected);
});

test('with `clampSelection` off, the selection stays with its row', () => {
  const list = { suggestions: rows('a', 'b'), selected: 1 };
  const options = { clampSelection: false };
  expect(mergeSuggestions(list, rows('b', 'a'), options).selected).toBe(0);
  expect(mergeSuggestions(list, rows('c'), options).selected).toBe(0);
  expect(mergeSuggestions(list, [], options).selected).toBe(-1);
});

test('the selection wraps around, unless that is switched off', () => {
  const at = (selected: number) => ({ suggestions: rows('a', 'b', 'c'), selected });
  const moves = [
    [2, 1],
    [0, -1],
    [-1, 1],
    [-1, -1],
  ] as const;
  expect(moves.map(([from, step]) => moveSuggestion(at(from), step).selected)).toEqual([0, 2, 0, 2]);
  expect(moves.map(([from, step]) => moveSuggestion(at(from), step, false).selected)).toEqual([2, 0, 0, 0]);
  const empty = { suggestions: [], selected: -1 };
  expect(moveSuggestion(empty, 1)).toBe(empty);
});

test('typing never waits for an answer, and the latest query wins, although every render has a new source', async () => {
  const calls: { query: string; answer: (found: Suggestion[]) => void }[] = [];
  const type = (query: string | undefined) => () =>
    useActiveSuggestions(query, (word) => new Promise((answer) => calls.push({ query: word, answer })));
  const { draw, now } = drawHook(type('@a'));
  const shown = () => now()[0].map(({ key }) => key);
  const answer = (call: number, ...keys: string[]) => act(async () => calls[call]?.answer(rows(...keys)));

  for (const query of ['@ab', '@abc', '@abcd']) draw(type(query));
  expect([calls.map(({ query }) => query), shown()]).toEqual([['@a'], []]);
  await answer(0, 'old');
  expect(calls.map(({ query }) => query)).toEqual(['@a', '@abcd']);
  await answer(1, 'new', 'newer');
  expect(shown()).toEqual(['new', 'newer']);

  act(() => now()[3]());
  expect(now()[1]).toBe(1);
  draw(type(undefined));
  expect([shown(), now()[1]]).toEqual([[], -1]);
});
