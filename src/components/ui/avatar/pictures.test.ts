import { expect, test } from 'vitest';
import { avatarHash, pixelAvatarColors } from './avatarHash';
import { BRUTALIST_PICTURES, brutalistPicture } from './brutalistPicture';
import { GRADIENT_PICTURES, gradientPicture } from './gradientPicture';

test('an id has the same picture on every device', () => {
  // The last one hashes to the lowest 32-bit integer, whose absolute value doesn't fit into 32 bits.
  expect(['abc', '', 'polygenelubricants'].map(avatarHash)).toEqual([96354, 0, 2 ** 31]);
  expect(pixelAvatarColors('abc').slice(0, 8)).toEqual([
    '#0a0310',
    '#0a0310',
    '#0a0310',
    '#ff005b',
    '#ffb238',
    '#0a0310',
    '#49007e',
    '#ff005b',
  ]);
  expect(new Set(pixelAvatarColors('', true))).toEqual(new Set(['#070707']));
});

test('no two pictures of a style are alike', () => {
  const count = (pictures: number, draw: (number: number) => unknown) =>
    new Set(Array.from({ length: pictures }, (_, number) => JSON.stringify(draw(number)))).size;
  expect([BRUTALIST_PICTURES, count(BRUTALIST_PICTURES, brutalistPicture)]).toEqual([420, 420]);
  expect(count(GRADIENT_PICTURES, gradientPicture)).toBe(100);
});
