import { expect, test } from 'vitest';
import { parseMarkdown } from '@/components/markdown/parseMarkdown';
import { LIVE_BUFFER_MAX_CHARS } from '@/sync/transcript/live/liveStream';
import { withPlainReferences } from './streamedReferences';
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
+ y
- z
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

test('links show without their URLs, which never show', () => {
  const text =
    'See [a][1], [b][two words] and x[0][2].\n\n[c][1]\n\n[1]: https://a.b\n[two words]: https://c.d "D"\n\nEnd';
  const shown = ({ text: part }: { text: string }) =>
    parseMarkdown(withPlainReferences(asIfFinished(part))).flatMap((block) =>
      block.type === 'text' ? block.content.map((span) => [span.text, span.url]) : [[block.type]],
    );
  let stream = NO_STREAM_PARTS;
  for (let end = text.indexOf('\n[1]'); end <= text.length; end += 1) {
    stream = followStream(text.slice(0, end), stream);
    const [first, second, ...others] = partsOf(stream).map(shown);
    expect([first, second]).toEqual([[['See a, b and x[0][2].', null]], [['c', null]]]);
    expect(others.flat(2).join()).toMatch(/^(E(nd?)?,)?$/);
  }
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
  ['a [b][1', 'a b'],
  ['- a\n- **b', '- a\n- **b**'],
  ['a:\n| b | c', 'a:'],
  ['a:\n$$\nb', 'a:'],
  ['a:\n$$\nb\n- c\n> d\n', 'a:'],
  ['$$a$$ is b', '$$a$$ is b'],
  ['<opt', ''],
  ['a < b', 'a < b'],
  ['```\na **b', '```\na **b'],
  ['| a |\n|---|\n| **b', '| a |\n|---|\n| **b'],
])('%j is shown as %j while it is being written', (written, shown) => {
  expect(asIfFinished(written)).toBe(shown);
});
