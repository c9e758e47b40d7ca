import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { CommandResult } from './ops/sessionFiles';
import { FileSearchCache, filesAndFolders } from './suggestionFile';

const FRESH_MS = 300_000;
const listed = (stdout: string): CommandResult => ({ success: true, stdout, stderr: '' });

const listFiles = vi.fn(async () => listed('src/app/main.c\nREADME.md'));
let files: FileSearchCache;
const paths = async (query = '', limit = 10) =>
  (await files.search('session', query, { limit })).map(({ fullPath }) => fullPath);

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
  listFiles.mockClear();
  files = new FileSearchCache(listFiles);
});
afterEach(() => {
  vi.useRealTimers();
});

test('the folders of the listed files follow them; only "/" parts a path', () => {
  expect(filesAndFolders(['src/app/main.c', 'README.md', 'a\\b.txt'])).toEqual([
    { fileName: 'main.c', filePath: 'src/app/', fullPath: 'src/app/main.c', fileType: 'file' },
    { fileName: 'README.md', filePath: '', fullPath: 'README.md', fileType: 'file' },
    { fileName: 'a\\b.txt', filePath: '', fullPath: 'a\\b.txt', fileType: 'file' },
    { fileName: 'src/', filePath: '', fullPath: 'src/', fileType: 'folder' },
    { fileName: 'app/', filePath: 'src/', fullPath: 'src/app/', fileType: 'folder' },
  ]);
});

test('searches share a listing, which serves for five minutes', async () => {
  expect(await Promise.all([paths('', 3), paths('main')])).toEqual([
    ['src/app/main.c', 'README.md', 'src/'],
    ['src/app/main.c'],
  ]);
  vi.advanceTimersByTime(FRESH_MS);
  await paths();
  expect(listFiles).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(1);
  listFiles.mockResolvedValueOnce(listed('new.txt'));
  expect(await paths()).toEqual(['new.txt']);
});

test('a listing that fails leaves the old files, and the next search tries again', async () => {
  listFiles.mockResolvedValueOnce({ success: false, stdout: '', stderr: '' });
  expect(await paths()).toEqual([]);
  vi.advanceTimersByTime(10);
  expect(await paths('readme')).toEqual(['README.md']);
  vi.advanceTimersByTime(FRESH_MS + 1);
  listFiles.mockResolvedValueOnce({ success: false, stdout: '', stderr: '' });
  expect(await paths('readme')).toEqual(['README.md']);
  expect(listFiles).toHaveBeenCalledTimes(3);
});

test('an empty tree is not listed more than once a second', async () => {
  listFiles.mockResolvedValueOnce(listed('\n  \n'));
  expect([await paths(), await paths()]).toEqual([[], []]);
  expect(listFiles).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(1000);
  expect(await paths('main')).toEqual(['src/app/main.c']);
});
