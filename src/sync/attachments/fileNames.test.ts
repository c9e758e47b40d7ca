/*
 * Tables of inputs and results pin down how a file's name, type, icon and size are worked out from
 * its path, name or byte count.
 */
import { expect, test } from 'vitest';
import {
  attachmentIconName,
  basename,
  elideFileName,
  formatAttachmentSize,
  mimeForName,
  shownFileName,
} from './fileNames';

test.each([
  ['/home/ann/plan.pdf', 'plan.pdf'],
  ['C:\\Users\\ann\\plan.pdf', 'plan.pdf'],
  ['/home/ann/notes//', 'notes'],
  ['plan.pdf', 'plan.pdf'],
])('the last name of %s is %s', (path, name) => expect(basename(path)).toBe(name));

// Eight digits and the first group of a UUID would also pass as an upload tag, so such beginnings
// are kept. One tag at most is removed, which is why the date behind 12ccd5b7 survives.
test.each([
  ['/up/12ccd5b7-long.log', 'long.log'],
  ['/up/12ccd5b7-31122026-long.log', '31122026-long.log'],
  ['/work/31122026-long.log', '31122026-long.log'],
  ['/work/3f2504e0-4f89-11d3-9a0c-0305e82c3301.png', '3f2504e0-4f89-11d3-9a0c-0305e82c3301.png'],
])('the file %s is shown as %s', (path, name) => expect(shownFileName(path)).toBe(name));

test('type and icon follow the extension, in any letter case', () => {
  expect(mimeForName('Report.PDF')).toBe('application/pdf');
  expect(mimeForName('archive.pdf.bak')).toBe('application/octet-stream');
  // A dot in first place starts no extension.
  expect(mimeForName('.png')).toBe('application/octet-stream');
  expect(attachmentIconName({ kind: 'file', name: 'table.CSV' })).toBe('grid-outline');
  expect(attachmentIconName({ kind: 'image', name: 'table.csv' })).toBe('image-outline');
  expect(attachmentIconName({ kind: 'file', name: 'constructor' })).toBe('document-outline');
});

// With the default limit of 22, ".pdf" and the ellipsis leave 17 characters of the stem: 9 from
// its start and 8 from its end.
test.each([
  ['as long as allowed', 'twenty-two-letters.pdf', undefined, 'twenty-two-letters.pdf'],
  ['with an extension', 'quarterly-report-of-2024.pdf', undefined, 'quarterly…-of-2024.pdf'],
  ['with a long extension', 'settings.configuration', 10, 'setti…tion'],
  ['without an extension', 'abcdefghijkl', 8, 'abcd…jkl'],
  ['with emoji at the cut', '🌲🌲🌲🌲🌲🌲🌲🌲.png', 10, '🌲🌲🌲…🌲🌲.png'],
  ['too short to be cut', 'ab.json', 5, 'ab.json'],
])('a name %s', (_case, name, max, shown) => expect(elideFileName(name, max)).toBe(shown));

// The unit is chosen before rounding, so 1,048,575 bytes stay just below 1024 KB and read as
// 1024KB. GB is the last unit, however large the number.
test.each([
  [undefined, null],
  [1023, null],
  [1024, '1.0KB'],
  [1536, '1.5KB'],
  [10_485_760, '10MB'],
  [1_048_575, '1024KB'],
  [3 * 1024 ** 4, '3072GB'],
])('%s bytes read %s', (bytes, text) => expect(formatAttachmentSize(bytes)).toBe(text));
