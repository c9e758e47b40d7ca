import { expect, test } from 'vitest';
import { parseMarkdown } from '@/components/markdown/parseMarkdown';
import { LIVE_BUFFER_MAX_CHARS } from '@/sync/transcript/live/liveStream';
import { followStream, growingParts, NO_STREAM_PARTS, type StreamParts } from './streamParts';
import { asIfFinished } from './unfinishedMarkdown';

const TEXT = `# Title

Intro:
- one

  more
- two
  - three

| a | b |
|---|---|
| 1 | 2 |
\`\`\`js
x

y
\`\`\`
1. first
   \`\`\`
   z
   \`\`\`
2. second

Text
$$
x
$$
> a
> > b

end`;

const partsOf = (stream: StreamParts) => [...stream.settled, ...growingParts(stream)];

test('the parts of a stream read as the whole text does, and a settled one never changes', () => {
  let stream = NO_STREAM_PARTS;
  for (let end = 1; end <= TEXT.length; end += 1) {
    const next = followStream(TEXT.slice(0, end), stream);
    expect(next.settled.slice(0, stream.settled.length)).toEqual(stream.settled);
    stream = next;
  }
  const parts = partsOf(stream);
  expect(parts.flatMap(({ text }) => parseMarkdown(text))).toEqual(parseMarkdown(TEXT));
  expect(new Set(parts.map(({ line }) => line)).size).toBe(parts.length);
});

test('code stays code when the store drops the line that opened it', () => {
  const whole = `text\n\n\`\`\`\n${'code\n'.repeat(LIVE_BUFFER_MAX_CHARS / 4)}`;
  let stream = NO_STREAM_PARTS;
  for (let end = 100; end < whole.length; end += 1000) {
    stream = followStream(whole.slice(0, end).slice(-LIVE_BUFFER_MAX_CHARS), stream);
  }
  expect(partsOf(stream).flatMap(({ text }) => parseMarkdown(text))).toMatchObject([{ type: 'code-block' }]);
  stream = followStream('Another text', stream);
  expect(partsOf(stream)).toMatchObject([{ text: 'Another text', isNew: true }]);
});

test.each([
  ['a **b', 'a **b**'],
  ['a **b *', 'a **b**'],
  ['a **', 'a '],
  ['a **b** c', 'a **b** c'],
  ['a `b', 'a `b`'],
  ['a `', 'a '],
  ['a [b', 'a b'],
  ['a [b](https://c.d/e', 'a b'],
  ['a [b](c) d', 'a [b](c) d'],
  ['- a\n- **b', '- a\n- **b**'],
  ['a:\n| b | c', 'a:'],
  ['a:\n$$\nb', 'a:'],
  ['$$a$$ is b', '$$a$$ is b'],
  ['<opt', ''],
  ['a < b', 'a < b'],
  ['```\na **b', '```\na **b'],
  ['| a |\n|---|\n| **b', '| a |\n|---|\n| **b'],
])('%j is shown as %j while it is being written', (written, shown) => {
  expect(asIfFinished(written)).toBe(shown);
});
