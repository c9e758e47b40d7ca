/*
 * Checks the limits on images in a message: their count, their pixels, the size of the file and
 * the length of the encoded text. The encoder is a mock, so no picture is decoded and its replies
 * decide what the size check sees.
 */
import { expect, test, vi } from 'vitest';
import { encodeImage } from '@/platform/imageEncoder';
import { MAX_IMAGE_BASE64_SIZE } from './composerImage';
import { clampIncomingImages, fitImage, fitImageWidth, webImageFileToInputImage } from './imageInput';

vi.mock('@/platform/imageEncoder', () => ({ encodeImage: vi.fn() }));

// A message holds 20 images, so 18 leave room for 2 of the 5. With 25 the room is zero, not
// negative.
test.each([
  [18, 2, 3],
  [25, 0, 5],
  [0, 5, 0],
])('beside %i images, %i of 5 are taken and %i are too many', (current, taken, tooMany) => {
  const { allowed, overflowCount } = clampIncomingImages([1, 2, 3, 4, 5], current);
  expect([allowed.length, overflowCount]).toEqual([taken, tooMany]);
});

test('a large image is scaled down, and the thinnest keeps a pixel', () => {
  const sizes = [fitImage, fitImageWidth].map((fit) =>
    [
      [3000, 1500],
      [1000, 800],
      [5000, 1],
      [1500, 3000],
    ].map(([width = 0, height = 0]) => Object.values(fit({ width, height }))),
  );
  // The first group keeps 1000 by 800 as it is, while the second always brings the width to 1024,
  // even by enlarging: 800 × 1.024 gives 819. A height of 1 × 0.2048 would round to 0 and is
  // raised to 1.
  expect(sizes).toEqual([
    [
      [1024, 512],
      [1000, 800],
      [1024, 1],
      [512, 1024],
    ],
    [
      [1024, 512],
      [1024, 819],
      [1024, 1],
      [1024, 2048],
    ],
  ]);
});

test('a file is taken up to 20 MB, and its image up to 5 million characters', async () => {
  const encode = vi.mocked(encodeImage);
  // The size is overridden on an empty file, so that 20 MB need not be allocated.
  const fileOf = (size: number, type = 'image/png') =>
    Object.defineProperty(new File([], 'bed.png', { type }), 'size', { value: size });
  const data = 'A'.repeat(MAX_IMAGE_BASE64_SIZE);
  encode
    .mockResolvedValueOnce({ uri: 'data:', data, mime: 'image/jpeg' })
    .mockResolvedValueOnce({ uri: 'data:', data: `${data}A`, mime: 'image/jpeg' });
  const largest = 20 * 1024 * 1024;
  expect(await webImageFileToInputImage(fileOf(largest))).toMatchObject({ data, name: 'bed.png' });
  await expect(webImageFileToInputImage(fileOf(1))).rejects.toThrow('max 5MB after compression');
  await expect(webImageFileToInputImage(fileOf(largest + 1))).rejects.toThrow('max image size is 20MB');
  await expect(webImageFileToInputImage(fileOf(1, 'text/plain'))).rejects.toThrow('Only image files');
  // The file that is too large and the text file are refused before encoding, so only two calls
  // remain.
  expect(encode).toHaveBeenCalledTimes(2);
});
