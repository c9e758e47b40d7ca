import { expect, test } from 'vitest';
import { LIVE_BUFFER_MAX_CHARS } from '@/sync/transcript/live/liveStream';
import { NO_STREAM_LINES, splitStreamLines, tailLine } from './streamLines';

test.each([
  [undefined, ''],
  ['  one\n\u00a0 two ', 'one two '],
  ['12345678', '12345678'],
  ['123456789', '…23456789'],
])('the tail line of %j is %j', (text, line) => {
  expect(tailLine(text, 8)).toBe(line);
});

test('finished lines keep their breaks, and stay the same list while only the last line grows', () => {
  const first = splitStreamLines('one\n\nthr');
  const second = splitStreamLines('one\n\nthree', first);
  expect(second).toMatchObject({ lines: ['one\n', '\n'], tail: 'three' });
  expect(second.lines).toBe(first.lines);
  expect(splitStreamLines('one\n\nthree\n', second)).toMatchObject({
    lines: ['one\n', '\n', 'three\n'],
    tail: '',
  });
  expect(splitStreamLines('other\ntext', second)).toMatchObject({
    lines: ['other\n'],
    tail: 'text',
    firstLine: 2,
  });
});

test("a line keeps its number when the store drops the stream's start", () => {
  const written = Array.from({ length: 600 }, (_, number) => `${'the same beginning '.repeat(4)}${number}\n`);
  const whole = written.join('');
  let stream = NO_STREAM_LINES;
  for (let end = 0; end < whole.length; end += 137) {
    stream = splitStreamLines(whole.slice(0, end).slice(-LIVE_BUFFER_MAX_CHARS), stream);
    expect(stream.lines.at(-1)).toBe(written[stream.firstLine + stream.lines.length - 1]);
  }
  expect(stream.firstLine).toBeGreaterThan(100);
});
