/*
 * Checks which files of a paste are kept and which names count as made up by the clipboard. The
 * pastes are plain objects with just the fields that the code reads, so no browser is needed.
 */
import { expect, test } from 'vitest';
import { filesFromPaste, isSyntheticClipboardImageName } from './pasteImages';

/**
 * Two calls with one name give distinct objects with equal fields, as the two lists of a real
 * paste do.
 */
const fileOf = (name: string) => ({
  name,
  type: name.endsWith('.txt') ? 'text/plain' : `image/${name.split('.').at(-1)}`,
  size: name.length,
  lastModified: 0,
});

test.each([
  ['a real file wins over its rendition', ['photo.jpg', 'image.png'], ['photo.jpg']],
  [
    'of several renditions the PNG is taken',
    ['image.tiff', 'image.png', 'notes.txt'],
    ['image.png', 'notes.txt'],
  ],
  ['without a PNG it is the first', ['clipboard.bmp', 'image.tiff'], ['clipboard.bmp']],
  ['a single rendition is the picture', ['image.png'], ['image.png']],
])('%s', (_case, pasted, taken) => {
  const files = pasted.map(fileOf);
  // Browsers list the same files twice.
  const items = [...pasted.map((name) => ({ kind: 'file', getAsFile: () => fileOf(name) })), textItem];
  expect(filesFromPaste({ files, items }).map(({ name }) => name)).toEqual(taken);
  // The items alone must lead to the same result, for a paste whose file list is empty.
  expect(filesFromPaste({ files: [], items }).map(({ name }) => name)).toEqual(taken);
});

/**
 * Declared below its use, which works because the test bodies run after the whole module has been
 * evaluated.
 */
const textItem = { kind: 'string', getAsFile: () => null };

test.each([
  ['', true],
  ['  ', true],
  ['C:\\Temp\\Image.PNG', true],
  ['clipboard', true],
  ['image-2.png', false],
  ['image.pdf', false],
])('whether the clipboard made up the name %j: %s', (name, isMadeUp) => {
  expect(isSyntheticClipboardImageName(name)).toBe(isMadeUp);
});
