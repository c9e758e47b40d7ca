import { expect, it } from 'vitest';
import { fileText, looksBinary } from './fileText';
import { decodeGb18030 } from './gb18030';
import { olderText } from './olderText.native';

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
  ['Cyrillic letters, which nothing tells from others', 'cfeef1e5e220eceef0eaeee2e8', null],
  ['no text', '7f454c4602010100', null],
])('reads %s', async (_encoding, hex, text) => {
  expect(await fileText(new Uint8Array(Buffer.from(hex, 'hex')))).toBe(text);
});

it('a phone decodes GB18030 as a browser does', () => {
  const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, at) => from + at);
  const pairs = range(0x80, 0xff).flatMap((first) => range(0, 0xff).map((second) => [first, second]));
  // The first plane, the emoji, and the end of what is defined.
  const fours = [0x81, 0x82, 0x83, 0x84, 0x85, 0x94, 0x95, 0xe3, 0xe4].flatMap((first) =>
    range(0x30, 0x39).flatMap((second) => range(0x80, 0xff).map((third) => [first, second, third, 0x35])),
  );
  const decoder = new TextDecoder('gb18030', { fatal: true });
  const inBrowser = (bytes: Uint8Array) => {
    try {
      return decoder.decode(bytes);
    } catch {
      return null;
    }
  };
  const differing = [...pairs, ...fours].filter((code) => {
    const bytes = Uint8Array.from(code);
    const text = inBrowser(bytes);
    const isPrivate = text !== null && /\p{Co}/u.test(text);
    return !isPrivate && decodeGb18030(bytes) !== text;
  });
  expect(differing).toEqual([]);
});

it('a phone reads older Western texts', async () => {
  const bytes = Uint8Array.of(0x80, 0x93, 0x41, 0xfc, 0x94, 0x81, 0x9f, 0xa0);
  expect(await olderText(bytes, 'windows-1252')).toBe('€“Aü”\x81Ÿ\xa0');
});
