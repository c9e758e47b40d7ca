/*
 * Checks how a directory picker's paths are shortened, climbed and extended, with both kinds of
 * separator.
 */
import { expect, test } from 'vitest';
import {
  isValidNewDirectoryName,
  joinAbsolutePath,
  parentRelativePath,
  relativeToHome,
} from './directoryPaths';

// `/home/uma` begins with `/home/u` but lies outside it: the home is compared with a slash added.
test.each([
  ['C:\\Users\\u\\code\\app\\', 'C:\\Users\\u', 'code/app'],
  ['/home/u/', '/home/u', '.'],
  ['/home/uma', '/home/u', '.'],
  ['/home/u/code', undefined, '.'],
])('%s, seen from %s, is %s', (path, home, relative) => {
  expect(relativeToHome(path, home)).toBe(relative);
});

test.each([
  ['.', null],
  ['code', '.'],
  ['code/app/', 'code'],
])('above %s lies %s', (path, parent) => {
  expect(parentRelativePath(path)).toBe(parent);
});

// Trimming serves only the comparison with the empty and dot names, so ` a ` stays valid.
test("a new folder takes its parent's separator, and a name that leads nowhere else", () => {
  expect(joinAbsolutePath('C:\\Users\\u\\', 'x')).toBe('C:\\Users\\u\\x');
  expect(joinAbsolutePath('/home/u', 'x')).toBe('/home/u/x');
  expect(['..', '.', ' ', 'a/b', 'a\\b', ' a '].filter(isValidNewDirectoryName)).toEqual([' a ']);
});
