// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { findShare, findWords } from './foundWords';

/**
 * The line break inside the first paragraph, the missing space between the two paragraphs and the
 * letter İ are what the cases below depend on.
 */
const ROW = `
  <div dir="auto">The <b>purple</b> quince
  waits</div><div dir="auto">for İris. <i>Purple</i> too.</div>`;

test.each([
  ['PURPLE  quince', 'purple quince', 'across elements, in any letter case'],
  ['quince waits for', 'quince waitsfor', 'across lines and paragraphs'],
  ['iris. purple', 'İris. Purple', 'behind a letter that grows in lower case'],
  ['purple elephants', 'purple', 'the longest word that is there, if the search is not there as a whole'],
  ['elephant', undefined, 'nothing'],
])('a search for "%s" finds "%s": %s', (words, found, _) => {
  const row = document.createElement('div');
  row.innerHTML = ROW;
  const range = findWords(row, words);
  // The range keeps the markup's line break, so white space is collapsed first. Nothing stands
  // between the two paragraphs in the document, hence "waitsfor".
  expect(range?.toString().replace(/\s+/g, ' ')).toBe(found);
});

test('a list that cannot look into its rows learns how far down the words are', () => {
  // "three" begins at 8 of 18 characters.
  expect([findShare('one two three four', 'THREE'), findShare('one', 'four'), findShare('', 'x')]).toEqual([
    8 / 18,
    0,
    0,
  ]);
});
