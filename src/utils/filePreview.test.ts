import { expect, test } from 'vitest';
import { fileExtension, previewKindForPath } from './filePreview';

test.each([
  ['a/b/Report.PDF?x=1#y', 'pdf', 'pdf'],
  ['/home/a/Report #3.pdf', 'pdf', 'pdf'],
  ['/home/a/v1.2 Report #3.pdf', 'pdf', 'pdf'],
  ['/home/a/What now? #3.PNG#top', 'png', 'image'],
  ['/src/C#/logo.png', 'png', 'image'],
  ['C:\\v1.2\\C#\\page.htm', 'htm', 'web'],
  ['/tmp/Makefile', 'makefile', 'binary'],
  ['log', 'log', 'text'],
  ['a.b/', '', 'binary'],
  ['old.doc', 'doc', 'binary'],
  ['old.xls', 'xls', 'office'],
  ['a.constructor', 'constructor', 'binary'],
])('%s has the extension %j and shows as %s', (path, extension, kind) => {
  expect([fileExtension(path), previewKindForPath(path)]).toEqual([extension, kind]);
});
