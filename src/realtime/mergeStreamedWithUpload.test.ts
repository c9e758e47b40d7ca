import { expect, test } from 'vitest';
import { joinSegmentTexts } from './joinSegmentTexts';
import { mergeStreamedWithUpload } from './mergeStreamedWithUpload';
import { isJunkFirstPartial } from './segmentRules';

const minute = 'and then we went down to the river, where the boat had been lying since last summer. '.repeat(
  8,
);

test.each([
  // Only what follows the shown text is added, whatever the upload's case and punctuation.
  ['We water the Garden.', 'we water the garden, then we rest', 'We water the Garden.then we rest'],
  ['We water the garden', 'We water the garden, then we rest', 'We water the garden, then we rest'],
  ['今天天气很好。', '今天天气很好，我们去公园', '今天天气很好。我们去公园'],
  // Lowercasing "İ" makes it longer.
  ['İki', 'İki elma', 'İki elma'],
  // Of several occurrences the one nearest to the end of the shown text counts.
  ['one day', 'one day after one day', 'one day after one day'],
  ['no no', 'no no no no', 'no no no no'],
  ['', 'All of it', 'All of it'],
  ['All of it', ' ', 'All of it'],
  ['…', 'All of it', 'All of it'],
  ['abc', 'xyz', 'xyz'],
  // Misheard words that turn up again much later must not take the speech in between with them.
  ['last summer', `Cast some more ${minute}`, `Cast some more ${minute}`.trim()],
  ['Lost her', `Cast some more ${minute}`, `Cast some more ${minute}`.trim()],
])('%j continued with %j', (streamed, uploaded, merged) => {
  expect(mergeStreamedWithUpload(streamed, uploaded)).toBe(merged);
});

test('only words in Latin letters are joined by a space', () => {
  expect(joinSegmentTexts(['One ', '', ' two.', 'Three', '天气', ' ', '很好'])).toBe('One two.Three天气很好');
});

test("a single mark doesn't count as the first text", () => {
  expect(['', ' ', '。', 'é'].every(isJunkFirstPartial)).toBe(true);
  expect(['a', '7', '好', '..'].some(isJunkFirstPartial)).toBe(false);
});
