/*
 * Covers both directions between a message's text and the paths at its head: building the text,
 * and telling real attachment paths from typed sentences that begin with one.
 */
import { expect, test } from 'vitest';
import { buildAttachmentPrefixedText, isAbsolutePathLine, parseAttachmentPathPrefix } from './pathLines';

// At least two names must follow the root, so "/stop" and "C:\plan.pdf" fail; a closing slash
// leaves no file name.
test.each([
  ['/home/plan.pdf', true],
  ['/home/ann/my plan.pdf', true],
  ['C:\\ann\\plan.pdf', true],
  ['d:/ann/plan.pdf', true],
  ['/stop', false],
  ['C:\\plan.pdf', false],
  ['/home/ann/', false],
  ['home/ann/plan.pdf', false],
  ['// see the plan', false],
])('%s is a path line: %s', (line, is) => expect(isAbsolutePathLine(line)).toBe(is));

// The head ends at the first empty line, and only that separator is removed. Further line breaks
// and later paths belong to the user's text.
test.each([
  ['paths alone', '/up/a.pdf\n/up/b.pdf', ['/up/a.pdf', '/up/b.pdf'], ''],
  ['spaces around a path', '  /up/a.pdf \n\nhello', ['/up/a.pdf'], 'hello'],
  ['one empty line is dropped', '/up/a.pdf\n\n\nhello', ['/up/a.pdf'], '\nhello'],
  ['a path further down', '/up/a.pdf\n\nsee\n/up/b.pdf', ['/up/a.pdf'], 'see\n/up/b.pdf'],
  ['an upload without an extension', '/up/0a1b2c3d-notes', ['/up/0a1b2c3d-notes'], ''],
  [
    'uploads of any name',
    '/up/0a1b2c3d-Screen Shot.png\n/up/0a1b2c3e-计划.pdf\n\nsee',
    ['/up/0a1b2c3d-Screen Shot.png', '/up/0a1b2c3e-计划.pdf'],
    'see',
  ],
  ['no path', '\nhello\n', [], '\nhello\n'],
])('the head of a text: %s', (_case, text, paths, rest) => {
  expect(parseAttachmentPathPrefix(text)).toEqual({ paths, rest });
});

// The text's own leading line break follows the separator directly, so three breaks stand in a
// row; cutting after the first two gives it back.
test('a text headed by paths is read back as it was written', () => {
  const paths = ['/up/a.pdf', 'C:\\up\\b.pdf'];
  expect(parseAttachmentPathPrefix(buildAttachmentPrefixedText(paths, '\nhello'))).toEqual({
    paths,
    rest: '\nhello',
  });
  expect(buildAttachmentPrefixedText(['', '/up/a.pdf'], '')).toBe('/up/a.pdf');
  expect(buildAttachmentPrefixedText([''], 'hello')).toBe('hello');
});

// One line that isn't a path turns the whole head into text. "20240101-" has the form of an upload
// tag, so those lines are refused for other reasons: they don't end in an extension, or ".log" is
// followed by a space or a Chinese character in mid-sentence.
test.each([
  '/var/log/app.log is full of errors, please find out why and fix it',
  '/usr/bin/node crashes on index.js',
  '/var/log/app.log is full of errors\n\nPlease find out why.',
  '/var/log/app.log\nis full of errors',
  '/var/log/app.log里全是错误，请修复',
  '/src/a.ts is broken, compare it with /src/b.ts\n\nThanks.',
  '/var/log/app.log里全是错误，请看/src/main.ts',
  '/logs/20240101-run.log is full of errors, please fix it',
  '/logs/20240101-run.log is full of errors, compare it with main.ts',
  '/logs/20240101-run.log里全是错误，请看main.ts',
  '/api/v1/users\n\nanswers 500',
  '/home/ann/garden',
])('the typed words %j name no attachment', (text) => {
  expect(parseAttachmentPathPrefix(text)).toEqual({ paths: [], rest: text });
});
