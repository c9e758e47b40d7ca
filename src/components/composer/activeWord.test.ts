import { expect, test } from 'vitest';
import { applySuggestion, findActiveWord, getActiveWordQuery } from './activeWord';

/** "|" marks the cursor, or with a second one the selected range. */
function marked(text: string) {
  const start = text.indexOf('|');
  const rest = text.slice(start + 1);
  const end = start + (rest.includes('|') ? rest.indexOf('|') : 0);
  return { text: text.slice(0, start) + rest.replace('|', ''), selection: { start, end } };
}

test.each([
  ['hello @wor|', '@wor', 6],
  ['/|', '/', 0],
  ['@main win|', '@main win', 0],
  ['(@src|', '@src', 1],
  ['say: @x|', '@x', 5],
  ['x\n@fo|', '@fo', 2],
  ['@a b c|', undefined, 0],
  ['@fo |', undefined, 0],
  ['@fo  ba|', undefined, 0],
  ['\t@x|', undefined, 0],
  ['a@b|', undefined, 0],
  ['@docs/notes.t|', undefined, 0],
  ['|@x', undefined, 0],
  ['@|x|', undefined, 0],
])('the active word of %j is %j', (input, activeWord, offset) => {
  const { text, selection } = marked(input);
  const found = findActiveWord(text, selection);
  expect(found?.activeWord).toBe(activeWord);
  expect(found?.offset ?? 0).toBe(offset);
});

test('a mention continues after the cursor, across dots and slashes; other words end at a dot', () => {
  const mention = marked('see @docs/no|tes.txt, please');
  expect(findActiveWord(mention.text, mention.selection)).toEqual({
    word: '@docs/notes.txt',
    activeWord: '@docs/no',
    offset: 4,
    length: 15,
    activeLength: 8,
    endOffset: 19,
  });
  const command = marked('/mo|del.x');
  expect(findActiveWord(command.text, command.selection)?.word).toBe('/model');
  expect([getActiveWordQuery('@'), getActiveWordQuery('@src'), getActiveWordQuery(undefined)]).toEqual([
    '',
    'src',
    '',
  ]);
});

test.each([
  ['see @sr|', '@src/', true, 'see @src/ |'],
  ['see @sr| rest', '@src/', true, 'see @src/| rest'],
  ['see @sr|,rest', '@src/', true, 'see @src/ |,rest'],
  ['see @s|rc/old.ts now', '@src/', true, 'see @src/| now'],
  ['/mo|', '', false, '|'],
  ['he|llo', 'X', true, 'heX |llo'],
  ['h|el|lo', 'X', true, 'hX |lo'],
])('%j with %j', (input, replacement, addSpace, output) => {
  const { text, selection } = marked(input);
  const expected = marked(output);
  expect(applySuggestion(text, selection, replacement, undefined, addSpace)).toEqual({
    text: expected.text,
    cursorPosition: expected.selection.start,
  });
});
