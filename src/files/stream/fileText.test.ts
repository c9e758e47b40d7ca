import { expect, it } from 'vitest';
import { fileText, looksBinary } from './fileText';

it.each([
  ['tabs\tand\r\nlines', false],
  ['\x01'.repeat(100) + 'a'.repeat(900), false],
  ['\x01'.repeat(101) + 'a'.repeat(899), true],
  ['a\0', true],
  ['', false],
  [`\ufffd${'a'.repeat(49)}`, false],
  [`\ufffd${'a'.repeat(48)}`, true],
])('%j is binary: %s', (text, isBinary) => {
  expect(looksBinary(new TextEncoder().encode(text), text)).toBe(isBinary);
});

it.each([
  ['UTF-16', 'fffe41003f7a', 'A稿'],
  ['UTF-16 of another byte order', 'feff00417a3f', 'A稿'],
  ['a mark before UTF-8', 'efbbbf41', 'A'],
  ['GB18030', 'b2a5d6d6a3ba546f6d61746f0ad6dcd2bb', '播种：Tomato\n周一'],
  [
    'UTF-8 that breaks off',
    `${Buffer.from('撒种番茄'.repeat(20)).toString('hex')}e7`,
    `${'撒种番茄'.repeat(20)}\ufffd`,
  ],
  ['Latin-1', '4772fcdf6520617573204bf66c6e', 'Grüße aus Köln'],
  ['Windows-1252', '93456c2064ed61942035208020', '“El día” 5 € '],
  ['Cyrillic letters, which nothing tells from others', 'cfeef1e5e220eceef0eaeee2e8', null],
  ['no text', '7f454c4602010100', null],
])('reads %s', async (_encoding, hex, text) => {
  expect(await fileText(new Uint8Array(Buffer.from(hex, 'hex')))).toBe(text);
});
