/*
 * Checks that sealing hides the text and gives a new result each time, and that opening returns
 * the original or throws.
 */
import { expect, test } from 'vitest';
import { openSealedText, sealText } from './sealedText';

test('a sealed text hides its content, differs at every write and opens again', () => {
  const text = '{"key":"sk-秘密"}';
  const sealed = sealText(text);
  expect(sealed).not.toContain('sk-');
  expect(sealText(text)).not.toBe(sealed);
  expect(openSealedText(sealed)).toBe(text);
});

test('a changed sealed text does not open; one stored in the clear by an earlier version does', () => {
  const sealed = sealText('{"viewInline":true}');
  // Ten characters from the end lies within the encoded authentication tag, clear of any padding.
  const at = sealed.length - 10;
  const changed = sealed.slice(0, at) + (sealed[at] === 'A' ? 'B' : 'A') + sealed.slice(at + 1);
  expect(() => openSealedText(changed)).toThrow();
  expect(openSealedText('{"viewInline":true}')).toBe('{"viewInline":true}');
});
