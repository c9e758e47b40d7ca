/*
 * Checks which paragraphs become file cards, which texts count as rooted local paths, and how an
 * attachment without a filename is named.
 */
import { expect, test, vi } from 'vitest';
import { attachmentCardName, normalizeLocalFilePathCandidate, textBlockFileCard } from './fileCardTarget';
import { parseMarkdownSpans } from './parseMarkdownSpans';

// Must run before the imports, since `fileCardTarget` reads the server's host once, while it
// loads. The link to `cdn.files.example` has no file extension and becomes a card only through
// this host.
vi.hoisted(() => vi.stubEnv('NORVO_PELLU_SERVER_URL', 'https://files.example'));

test.each([
  ['See [a.pdf](norvo-file://f1) for more.', { kind: 'attachment', fileId: 'f1', filename: 'a.pdf' }],
  ['[Plan](https://a.b/c.PDF?d=e)', { kind: 'attachment', url: 'https://a.b/c.PDF?d=e', filename: 'Plan' }],
  [
    '[x](https://cdn.files.example/x)',
    { kind: 'attachment', url: 'https://cdn.files.example/x', filename: 'x' },
  ],
  ['See [Plan](https://a.b/c.pdf)', null],
  ['[Page](https://a.b/pdf)', null],
  ['`/a/b.ts:12`', { kind: 'local', path: '/a/b.ts' }],
  ['[b.ts](/a/b.ts#L3C4)', { kind: 'local', path: '/a/b.ts' }],
  ['Look at /a/b.ts', null],
])('%j is the file %j', (markdown, file) => {
  const spans = parseMarkdownSpans(markdown);
  expect(textBlockFileCard(spans, true)).toEqual(file);
  // Without permission for local paths those give null, while attachments stay the same.
  expect(textBlockFileCard(spans, false)).toEqual(file?.kind === 'local' ? null : file);
});

test.each([
  [' "/a b/c" ', '/a b/c'],
  ['file:///a.ts#L3c4', '/a.ts'],
  ['~/a:1:2', '~/a'],
  ['C:\\a\\b', 'C:\\a\\b'],
  ['\\\\nas\\a', '\\\\nas\\a'],
  ['~', null],
  ['/', null],
  ['a.ts', null],
  ['https://a.b/c', null],
  ['\\\\\\a', null],
])('%j gives the path %j', (text, path) => expect(normalizeLocalFilePathCandidate(text)).toBe(path));

// The query is cut off before the path is split, or `?c=/e` would give the name "e".
test.each([
  [{ url: 'https://a/b.pdf?c', filename: 'd' }, 'd'],
  [{ url: 'https://a/b.pdf?c=/e' }, 'b.pdf'],
  [{ url: 'https://a/' }, 'file'],
])('%j is called %s', (attachment, name) => expect(attachmentCardName(attachment)).toBe(name));
