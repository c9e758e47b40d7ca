/*
 * Checks the path helpers against tables of Unix and Windows paths. Both kinds run on any system,
 * since the helpers work on the text alone and take the home or working directory as an argument.
 */
import { expect, test } from 'vitest';
import {
  formatPathRelativeToHome,
  resolveAbsolutePath,
  resolvePath,
  stripWindowsVerbatimPrefix,
} from './paths';

// `/home/meow` guards the separator in the prefix test, without which it would become `~ow`. The
// home `/` is reduced to an empty text, so that `/usr` still begins with it plus a slash.
test.each([
  ['/home/me', '/home/me/', '~'],
  ['/home/me/proj', '/home/me', '~/proj'],
  ['/home/meow', '/home/me', '/home/meow'],
  ['C:\\Users\\me\\proj', 'C:\\Users\\me', '~/proj'],
  ['/Home/Me/x', '/home/me', '/Home/Me/x'],
  ['/usr', '/', '~/usr'],
  ['/home/me/proj/', null, '/home/me/proj/'],
])('%s, seen from the home %s, is %s', (path, home, expected) => {
  expect(formatPathRelativeToHome(path, home)).toBe(expected);
});

// The home decides the separator for the rest of the path: `a//b\c` becomes `a/b/c` below
// `/home/me`. `~bob` names another home and stays.
test.each([
  ['~', '/home/me/', '/home/me'],
  ['~', '/', '/'],
  ['~/', '/home/me', '/home/me/'],
  ['~/a//b\\c', '/home/me', '/home/me/a/b/c'],
  ['~\\docs', 'C:\\Users\\me', 'C:\\Users\\me\\docs'],
  ['~bob/x', '/home/me', '~bob/x'],
  ['~/x', undefined, '~/x'],
])('%s with the home %s leads to %s', (path, home, expected) => {
  expect(resolveAbsolutePath(path, home)).toBe(expected);
});

// Letter case is ignored here, unlike in the paths seen from the home above.
test.each([
  ['/proj/src/notes.txt', '/proj', 'src/notes.txt'],
  ['/proj', '/proj', '<root>'],
  ['/PROJ/x', '/proj', 'x'],
  ['/project/x', '/proj', '/project/x'],
  ['C:\\proj\\a.txt', 'C:\\proj', 'C:\\proj\\a.txt'],
  ['/etc/hosts', '', '/etc/hosts'],
])('%s in the working directory %s is %s', (path, root, expected) => {
  expect(resolvePath(path, { path: root })).toBe(expected);
});

// The path with a line break needs the `s` flag of the pattern, and the pipe keeps its prefix
// because no drive letter follows.
test.each([
  ['\\\\?\\C:\\Users\\me', 'C:\\Users\\me'],
  ['\\\\?\\UNC\\server\\share\\x', '\\\\server\\share\\x'],
  ['//?/unc/server/share', '//server/share'],
  ['\\\\.\\C:', 'C:'],
  ['\\\\?\\C:\\two\nlines', 'C:\\two\nlines'],
  ['\\\\.\\pipe\\name', '\\\\.\\pipe\\name'],
  ['C:\\x', 'C:\\x'],
])('%s is shown as %s', (path, expected) => {
  expect(stripWindowsVerbatimPrefix(path)).toBe(expected);
});
