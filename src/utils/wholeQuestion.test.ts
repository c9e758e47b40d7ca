/*
 * Checks when a title moves into the message, and what then becomes the heading.
 */
import { expect, test } from 'vitest';
import { wholeQuestion } from './wholeQuestion';

const ANSWERS = [{ text: 'Cancel', style: 'cancel' }, { text: 'Delete' }];
const LONG = 'Delete “Invoices of the garden, 2019 to 2024”?';

// With a limit of 40, LONG has 46 characters. The Chinese title counts as 41: twenty wide
// characters take two each, and its question mark is outside the range of WIDE.
test.each([
  ['Delete “Beans”?', 'Delete “Beans”?', 'Forever.'],
  [LONG, 'Delete', `${LONG}\n\nForever.`],
  [
    '删除二零一九年至二零二四年花园的所有发票？',
    'Delete',
    '删除二零一九年至二零二四年花园的所有发票？\n\nForever.',
  ],
  ['Delete “a\nb\nc”?', 'Delete', 'Delete “a\nb\nc”?\n\nForever.'],
  ['Delete exa\u200bmple?', 'Delete exa\ufffdmple?', 'Forever.'],
])('the question %j is seen whole', (title, shownTitle, message) => {
  expect(wholeQuestion({ title, message: 'Forever.' }, ANSWERS, 40)).toEqual({ title: shownTitle, message });
});

test('with several answers, the question stays the heading', () => {
  const buttons = [...ANSWERS, { text: 'Archive' }];
  expect(wholeQuestion({ title: LONG }, buttons, 40)).toEqual({ title: LONG, message: LONG });
});
