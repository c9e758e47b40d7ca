/*
 * Checks the way from a list of files to a preview and on to its neighbours. Groups are registered
 * and read back through their ids, files are found in them by key, and the URLs of previews are
 * parsed again to compare their parameters. The last table follows links inside a document, which
 * lead to a web address, to another file's preview or nowhere.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { openDocumentLink } from '@/components/files/openDocumentLink';
import { currentPreviewKey, outputFilesGroup } from '@/components/files/outputFilesGroup';
import type { SessionArtifact } from '@/sync/store/types';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { encodePathParam } from './filePathParam';
import { previewEntryKey, previewGroupStep, previewPagerState, sessionGroupEntries } from './previewEntries';
import {
  attachmentGroupEntries,
  groupAttachmentUrl,
  previewGroup,
  registerPreviewGroup,
  registerSessionPathGroup,
} from './previewGroups';
import { attachmentFileHref, sessionFileHref } from './previewRoutes';

// Vitest moves this above the imports, so the code under test gets the mock and no test opens a
// real address.
vi.mock('@/utils/openExternalUrl', () => ({ openExternalUrl: vi.fn() }));

// The link tests read every recorded call, so calls from an earlier row must not remain.
beforeEach(() => vi.clearAllMocks());

/**
 * Builds the entry through the same function as the groups do, so that the keys can match.
 */
const fileOf = (path: string) => sessionGroupEntries('s', [path])[0] ?? expect.fail('no entry');

it('steps through a group, each file once', () => {
  // The paths resolve to `/w/a`, `/w/b`, `/w/a` and `/c`; the second `/w/a` is dropped, which
  // leaves three entries.
  const group = previewGroup(registerSessionPathGroup('s', ['a', './b', 'a', '/c'], { workspacePath: '/w' }));
  const walk = (path: string, step: 1 | -1) =>
    previewGroupStep(group, previewEntryKey(fileOf(path)), step) ?? null;
  expect([walk('/w/a', 1), walk('/w/b', 1), walk('/c', 1)]).toEqual([fileOf('/w/b'), fileOf('/c'), null]);
  expect(walk('/w/a', -1)).toBeNull();
  expect(previewPagerState(group, previewEntryKey(fileOf('/c')))).toEqual({
    index: 2,
    count: 3,
    canPrev: true,
    canNext: false,
  });
  expect(previewPagerState(group, previewEntryKey(fileOf('/other')))).toBeNull();
});

it('finds an attachment of the web again by its address', () => {
  const cards = [
    { name: 'a', fileId: '1' },
    { name: 'b', url: 'https://x/b' },
  ];
  const [first, second] = attachmentGroupEntries(cards);
  expect(first).toMatchObject({ fileId: '1', sourceKey: undefined });
  expect(groupAttachmentUrl(second?.sourceKey ?? '')).toBe('https://x/b');
  // Converting the same cards again must reuse the key, or an open preview would no longer match
  // its entry.
  expect(attachmentGroupEntries(cards)[1]).toEqual(second);
  // An empty group is still registered: reading it gives an empty list, not undefined.
  expect(previewGroup(registerPreviewGroup([]))).toEqual([]);
});

it("places a file among a conversation's output files, by whichever path it was opened", () => {
  const artifact = (displayPath: string, modifiedAtMs: number): SessionArtifact =>
    ({
      id: displayPath,
      sessionId: 's',
      kind: 'file',
      status: 'available',
      displayPath,
      canonicalPath: `/w/repo/${displayPath}`,
      modifiedAtMs,
      updatedAtMs: 0,
    }) as SessionArtifact;
  // `new.txt` has the later time and so comes first, and the entries carry the canonical paths.
  const group = outputFilesGroup('s', [artifact('src/notes.txt', 1), artifact('new.txt', 2)]);
  expect(group.entries).toEqual(sessionGroupEntries('s', ['/w/repo/new.txt', '/w/repo/src/notes.txt']));
  const indexOf = (path: string) =>
    previewPagerState(group.entries, currentPreviewKey(fileOf(path), group))?.index;
  // The relative and the absolute path both lead to the second entry, index 1; an unlisted file
  // has no index.
  expect([indexOf('src/notes.txt'), indexOf('/w/repo/src/notes.txt'), indexOf('other')]).toEqual([
    1,
    1,
    undefined,
  ]);
  // `%` is not in the base64url alphabet, yet a key must come back that still holds it.
  expect(currentPreviewKey({ ...fileOf('a'), encodedPath: '%' }, group)).toContain('%');
});

it('carries any name and path through an address', () => {
  // Holds characters that would split or change a query if left unescaped, such as `&`, `#`, `+`
  // and `%`.
  const name = 'say "hi"\n& 50%+?#.txt';
  const read = (href: string) => Object.fromEntries(new URL(href, 'https://app').searchParams);
  expect(read(attachmentFileHref({ name, fileId: 'a/b' }))).toEqual({ name, fileId: 'a/b' });
  expect(read(sessionFileHref('s', encodePathParam(name), 'g 1'))).toEqual({
    path: encodePathParam(name),
    group: 'g 1',
  });
});

// Each row has the link, where the document lies, and the expected result; an empty result means
// that nothing opens. `b%20c.md?x=1` loses its query, is decoded and lands beside `notes/a.md`,
// while `50%.md` is no valid escape and keeps its percent sign.
it.each([
  ['https://a/b', {}, 'web https://a/b'],
  ['docs/b.md', { baseUrl: 'https://x/a/notes.md?k=1' }, 'web https://x/a/docs/b.md'],
  ['#top', { baseUrl: 'https://x/a' }, ''],
  ['mailto:a@b.c', { baseUrl: 'https://x/a' }, ''],
  ['//x/y', { sessionId: 's' }, ''],
  ['b%20c.md?x=1', { sessionId: 's' }, 'file notes/b c.md'],
  ['50%.md', { sessionId: 's' }, 'file notes/50%.md'],
  ['/srv/data/list.csv', { sessionId: 's' }, 'file /srv/data/list.csv'],
  ['D:%5Cx.md', { sessionId: 's' }, 'file D:\\x.md'],
  ['b.md', {}, ''],
])('follows the link %j of notes/a.md with %j', async (href, place, target) => {
  const pushRoute = vi.fn();
  await openDocumentLink(href, { path: 'notes/a.md', pushRoute, ...place });
  const web = vi.mocked(openExternalUrl).mock.calls.map(([url]) => `web ${url}`);
  // Without `file ` in the target there is no second part, so `path` is empty and no route may be
  // pushed.
  const [, path = ''] = target.split('file ');
  expect(web.join()).toBe(target.startsWith('web') ? target : '');
  // Flattening the calls also checks their number: one push with one argument.
  expect(pushRoute.mock.calls.flat()).toEqual(path ? [sessionFileHref('s', encodePathParam(path))] : []);
});
