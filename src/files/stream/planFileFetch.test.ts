import { expect, it } from 'vitest';
import { absoluteLocalPath, besideFile, splitParent } from './localFilePath';
import { type FileFetchInput, planFileFetch } from './planFileFetch';

const MIB = 1024 ** 2;
const REMOTE = { native: false, supportsStream: true, onThisMachine: false, localFileUrl: false };
const PHONE = { native: true };
const OLD = { supportsStream: false };
const HERE = { onThisMachine: true, supportsStream: false };

it.each<[FileFetchInput['previewKind'], number | undefined, Partial<FileFetchInput>, string]>([
  ['text', 6 * MIB, {}, 'stream-web-file'],
  ['text', 6 * MIB + 1, {}, 'refuse too-large'],
  ['office', undefined, {}, 'stream-web-file'],
  ['pdf', 32 * MIB + 1, {}, 'refuse too-large'],
  ['image', undefined, {}, 'stream-web'],
  ['image', 32 * MIB + 1, {}, 'refuse too-large'],
  ['video', 1, {}, 'refuse unsupported-web'],
  ['binary', 1, {}, 'inline'],
  ['video', 2000 * MIB, PHONE, 'stream'],
  ['text', 1, { ...PHONE, ...OLD }, 'refuse old-daemon'],
  ['image', undefined, OLD, 'refuse old-daemon'],
  ['video', 7 * MIB, OLD, 'refuse too-large'],
  ['binary', 99 * MIB, HERE, `inline ${32 * MIB}`],
  ['html', 6 * MIB, HERE, `inline ${6 * MIB}`],
  ['text', 7 * MIB, HERE, 'open-external'],
  ['pdf', 40 * MIB, HERE, 'open-external'],
  ['pdf', 40 * MIB, { ...HERE, localFileUrl: true }, 'local-url'],
  ['text', 1, { ...HERE, localFileUrl: true }, `inline ${6 * MIB}`],
])('a %s of %s bytes with %j: %s', (previewKind, knownSize, change, expected) => {
  const plan = planFileFetch({ ...REMOTE, previewKind, knownSize, ...change });
  expect(Object.values(plan).join(' ')).toBe(expected);
});

it.each([
  ['/a', '/', 'a'],
  ['a', '', 'a'],
  ['x/y/', 'x/y', ''],
  ['/x/y', '/x', 'y'],
  ['C:\\w\\a', 'C:\\w', 'a'],
  ['C:\\a', 'C:\\', 'a'],
  ['/x/a\\b', '/x', 'a\\b'],
])('splits %s', (path, dir, name) => {
  expect(splitParent(path)).toEqual({ dir, name });
});

it.each([
  ['notes/a.md', 'b.md', 'notes/b.md', false],
  ['notes/a.md', '/srv/b.md', '/srv/b.md', false],
  ['notes/a\\a.md', 'b.md', 'notes/b.md', false],
  ['notes\\a.md', 'b.md', 'notes\\b.md', true],
  ['C:\\w\\notes\\a.md', 'b.md', 'C:\\w\\notes\\b.md', true],
  ['C:\\w\\a.md', 'D:\\x.md', 'D:\\x.md', true],
])('a link of %s to %s leads to %s', (document, link, target, isWindows) => {
  expect(besideFile(document, link, { isWindows })).toBe(target);
});

it.each([
  ['./docs/a.md', '/w/repo/', '/w/repo/docs/a.md'],
  ['a', 'C:\\w\\', 'C:\\w/a'],
  ['C:\\a', '/w', 'C:\\a'],
  ['~/a', '/w', '~/a'],
  ['\\\\server\\a', 'C:\\w', '\\\\server\\a'],
  ['./a', undefined, './a'],
])('resolves %s in %s', (path, folder, absolute) => {
  expect(absoluteLocalPath(path, folder)).toBe(absolute);
});
