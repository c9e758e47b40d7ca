import { expect, it } from 'vitest';
import { excerptOf, failedTaskSessionId, parseLegacyReplyText, quoteReply, replyToOf } from './replyText';

const x = (count: number) => 'x'.repeat(count);

it.each([
  ['white space', ' one\n\ttwo  three ', 'one two three'],
  ['a text that just fits', `${x(50)}\n\n${x(49)}`, `${x(50)} ${x(49)}`],
  ['one long word', x(150), `${x(100)}…`],
  ['a word that can be left out', `${x(84)} ${x(20)}`, `${x(84)}…`],
  ['a word that began too early', `${x(83)} ${x(40)}`, `${x(83)} ${x(16)}…`],
  ['a script without words', `${x(95)} ${'字'.repeat(20)}`, `${x(95)} 字字字字…`],
  ['characters of two units', '🌱'.repeat(101), `${'🌱'.repeat(100)}…`],
])('makes an excerpt of %s', (_what, text, excerpt) => {
  expect(excerptOf(text)).toBe(excerpt);
});

it('replies only to a text, and names only a message that has an id', () => {
  expect(replyToOf({ messageId: ' ', text: 'abc' })).toStrictEqual({ excerpt: 'abc' });
  expect(quoteReply({ messageId: 'm', text: 'abc' }, 'ok')).toBe('> abc\n\nok');
  expect(quoteReply({ messageId: 'm', text: ' \n' }, 'ok')).toBe('ok');
});

it.each([
  [
    '回复消息 m1：\n> first\n>second\n\nbody\n> more',
    { messageId: 'm1', excerpt: 'first second', body: 'body\n> more' },
  ],
  ['回复消息 m1：\n> first', { messageId: 'm1', excerpt: 'first', body: '' }],
  ['回复消息 m1:\n> first\n\nbody', null],
  ['回复消息 m1：\n> \n\nbody', null],
  ['> first\n\nbody', null],
])('reads the older reply %j', (text, reply) => {
  expect(parseLegacyReplyText(text)).toEqual(reply);
});

it.each([
  ['[Task Failed] Build the docs abc-123\r\nIt broke', 'abc-123'],
  ['[Task Failed]\nabc', null],
  ['[Task Failed] see docs/readme', null],
  ['Look:\n[Task Failed] abc', null],
])('finds the failed task of %j', (text, id) => {
  expect(failedTaskSessionId(text)).toBe(id);
});
