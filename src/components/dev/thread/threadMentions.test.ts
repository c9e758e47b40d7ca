import { expect, test } from 'vitest';
import { activeMention, activeSlashWord, insertMention, matchMentions } from './threadMentions';

const OPTIONS = ['abc', 'xab', 'other', ...Array.from({ length: 9 }, (_, index) => `n${index}`)].map(
  (id) => ({ id }),
);

test.each([
  ['ask @AB', ['abc', 'xab']],
  ['@n', ['n0', 'n1', 'n2', 'n3', 'n4', 'n5']],
  ['@a.b', []],
  ['ab', []],
])('%j offers %j', (text, ids) => {
  expect(matchMentions(OPTIONS, activeMention(text)).map(({ id }) => id)).toEqual(ids);
});

test('a mention replaces its typed beginning, and the cursor moves to its end', () => {
  const mention = activeMention('ask @ab') ?? expect.fail('no mention');
  expect(insertMention('ask @ab now', mention, 7, 'abc')).toEqual({ text: 'ask @abc  now', cursor: 9 });
});

test.each([
  ['  /mo', { query: 'mo', start: 2 }],
  ['/', { query: '', start: 0 }],
  ['run /mo', null],
  ['/mo de', null],
])('%j calls the command %j', (text, word) => {
  expect(activeSlashWord(text)).toEqual(word);
});
