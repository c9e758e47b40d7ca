import { expect, test } from 'vitest';
import { createFuzzyIndex } from './fuzzySearch';

const FILES = [
  'src/composer/AgentInput.tsx',
  'src/composer/activeWord.ts',
  'src/chat/MessageRow.tsx',
  'docs/composer.md',
  'docs/Café.md',
];
const files = createFuzzyIndex(
  FILES.map((path) => ({ path, name: path.slice(path.lastIndexOf('/') + 1) })),
  [
    { weight: 0.7, text: ({ name }) => name },
    { weight: 0.3, text: ({ path }) => path },
  ],
);

test.each([
  ['anywhere, whatever the case', 'input', ['src/composer/AgentInput.tsx']],
  ['by one letter', 'w', ['src/composer/activeWord.ts', 'src/chat/MessageRow.tsx']],
  [
    'a name before a folder',
    'composer',
    ['docs/composer.md', 'src/composer/activeWord.ts', 'src/composer/AgentInput.tsx'],
  ],
  [
    'by all words, in any order and place',
    'tsx src/c',
    ['src/chat/MessageRow.tsx', 'src/composer/AgentInput.tsx'],
  ],
  ['with a wrong letter', 'massage', ['src/chat/MessageRow.tsx']],
  ['with a letter too many', 'messsage', ['src/chat/MessageRow.tsx']],
  ['without a letter', 'mesage', ['src/chat/MessageRow.tsx']],
  ['with two letters the wrong way round', 'activeowrd', ['src/composer/activeWord.ts']],
  ['however an accent is stored', 'café', ['docs/Café.md']],
  ['with an error in one of two words', 'massage src', ['src/chat/MessageRow.tsx']],
  ['not by too many errors', 'mossigo', []],
  ['not by something else', 'zebra', []],
])('finds %s', (_what, query, expected) => {
  expect(files.search(query, 5).map(({ path }) => path)).toEqual(expected);
});

test('exact matches come before similar ones, and the limit holds', () => {
  const words = createFuzzyIndex(
    ['plant', 'a plan of greater length', 'plane'],
    [{ weight: 1, text: String }],
  );
  expect(words.search('plan', 2)).toEqual(['plant', 'plane']);
  expect(words.search('planet', 3)).toEqual(['plant', 'plane']);
  expect(words.search(' ', 3)).toEqual([]);
});
