import { expect, test } from 'vitest';
import { calculateSimilarity, findCommonSubstrings } from './lineSimilarity';
import { calculateUnifiedDiff, type DiffHunk } from './unifiedDiff';

/** Each line as its sign and content; the changed words of a paired line stand in brackets. */
const written = ({ lines }: DiffHunk) =>
  lines.map(({ type, content, tokens }) => {
    const words = tokens?.map(({ value, added, removed }) => (added || removed ? `[${value}]` : value));
    return `${{ add: '+', remove: '-', normal: ' ' }[type]}${words?.join('') ?? content}`;
  });

test.each([
  ['equal texts', 'a\nb', 'a\nb', [' a', ' b']],
  ['a new file', '', 'a\n\nb\n', ['+a', '+', '+b']],
  ['a line behind the last', 'last', 'last\nmore', [' last', '+more']],
  ['similar lines', 'const x = 1;', 'const x = 2;', ['-const x = [1];', '+const x = [2];']],
  ['lines with nothing in common', 'foo', 'bar', ['-foo', '+bar']],
  ['the first of two equals', 'ab cd 1\nab cd 2', 'ab cd 3', ['-ab cd [1]', '-ab cd 2', '+ab cd [3]']],
  [
    'a partner in an earlier change',
    'the old words\nsame\nx',
    'same\nthe new words\nx',
    ['-the [old] words', ' same', '+the [new] words', ' x'],
  ],
  ['empty lines', 'a\n\nb', 'a\nb\n', [' a', '-', ' b']],
])('%s', (_, before, after, lines) => {
  expect(calculateUnifiedDiff(before, after).hunks.map(written)).toEqual([lines]);
});

test('changes far enough apart stand in hunks of their own', () => {
  const lines = Array.from({ length: 30 }, (_, index) => `line ${index + 1}`);
  const hunksFor = (...changed: number[]) => {
    const after = lines.map((line, index) => (changed.includes(index + 1) ? 'new' : line));
    return calculateUnifiedDiff(lines.join('\n'), after.join('\n')).hunks.map(
      ({ oldStart, oldLines, newStart, newLines }) => [oldStart, oldLines, newStart, newLines],
    );
  };
  expect(hunksFor(5, 14)).toEqual([[2, 16, 2, 16]]);
  expect(hunksFor(5, 15)).toEqual([
    [2, 7, 2, 7],
    [12, 7, 12, 7],
  ]);
  expect(calculateUnifiedDiff('', '').hunks).toEqual([]);
});

test('common substrings are the longest pieces, however they lie', () => {
  expect(findCommonSubstrings('abcdeXcdef', 'abcde cdef abc')).toEqual(['abcde', 'cdef']);
  expect(calculateSimilarity('const x = 1;', 'const x = 2;')).toBe(0.875);
});

test('a change of any size keeps its beginning and end, and lines still find their partners', () => {
  const lines = Array.from({ length: 1000 }, (_, index) => `  const value${index} = read(${index});`);
  const renamed = lines.map((line) => line.replace('value', 'number '));
  const [hunk] = calculateUnifiedDiff(lines.join('\n'), renamed.join('\n')).hunks;
  expect(hunk?.lines.filter(({ tokens }) => tokens)).toHaveLength(2000);

  const reversed = ['first', ...lines.toReversed(), 'last'];
  const [moved] = calculateUnifiedDiff(['first', ...lines, 'last'].join('\n'), reversed.join('\n')).hunks;
  expect([moved?.lines[0], moved?.lines.at(-1)].map((line) => line?.type)).toEqual(['normal', 'normal']);

  const words = Array.from({ length: 4000 }, (_, index) => `w${index % 7}`);
  const [long] = calculateUnifiedDiff(words.join(' '), words.with(2000, 'new').join(' ')).hunks;
  expect(long?.lines[1]?.tokens?.filter(({ added }) => added).map(({ value }) => value)).toEqual(['new']);
});
