/*
 * Checks the limits that keep long texts cheap to show. The first table takes `textPreviewMode` to
 * both sides of its limits, and the other tests join the rows of `syntaxRows` to see where they
 * end and that nothing is lost.
 */
import { expect, it } from 'vitest';
import { syntaxGrammars } from '@/components/markdown/highlightCode';
import { syntaxRows } from './syntaxRows';
import { textPreviewMode } from './textPreviewMode';

const paragraph = (lines: number) => 'word\n'.repeat(lines);

// A line with just a space ends a paragraph, so 100 lines on both sides of it pass. The last case
// breaks the limit of 8000 units: four lines make 7996, the fifth 9995.
it.each([
  ['README.MD?raw=1#top', '# a', 'markdown'],
  ['notes.md.txt', '# a', 'source'],
  ['a.md', 'word\n\n'.repeat(20_000).slice(0, 65_536), 'markdown'],
  ['a.md', 'word\n\n'.repeat(20_000).slice(0, 65_537), 'source'],
  ['a.md', 'x'.repeat(2000), 'markdown'],
  ['a.md', 'x'.repeat(2001), 'source'],
  ['a.md', `${paragraph(100)} \n${paragraph(100)}`, 'markdown'],
  ['a.md', paragraph(101), 'source'],
  ['a.md', `${'x'.repeat(1999)}\n`.repeat(5), 'source'],
])('shows %s with a text like %.6s as %s', (path, text, mode) => {
  expect(textPreviewMode(path, text)).toBe(mode);
});

const textsOf = (text: string, language?: string) =>
  syntaxRows(text, language).map((row) => row.map((run) => run.text).join(''));

it('cuts a text into rows that a platform can lay out, and loses nothing', () => {
  const lengths = (text: string) => textsOf(text).map((row) => row.length);
  expect(lengths(`${'x'.repeat(5000)}\nend`)).toEqual([2000, 2000, 1001 + 3]);
  // A cut at 2000 would split the emoji's surrogate pair, so the row ends one unit earlier.
  expect(lengths(`${'x'.repeat(1999)}🌱`)).toEqual([1999, 2]);
  expect(lengths(`${'x'.repeat(1200)}\n`.repeat(2))).toEqual([1201, 1201]);
  expect(lengths('')).toEqual([]);
});

it('keeps the colours where a run reaches over several rows', async () => {
  await syntaxGrammars.load();
  const text = `/* ${'note\n'.repeat(500)} */\nconst a = 1;\n`;
  expect(textsOf(text, 'ts').join('')).toBe(text);
  const rows = syntaxRows(text, 'ts');
  // The comment has 2506 units, and the first row ends after its last whole line, at 1998. The
  // second row therefore begins inside it.
  expect(rows.map((row) => row[0]?.type)).toEqual(['comment', 'comment']);
  expect(rows.at(-1)).toContainEqual({ text: 'const', type: 'keyword' });
});
