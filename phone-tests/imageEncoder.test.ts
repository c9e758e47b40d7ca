/** Android's JPEG encoder turns what is transparent black. */
import { expect, jest, test } from '@jest/globals';
import { Platform } from 'react-native';
import { encodeImage } from '@/platform/imageEncoder';

jest.mock('expo-image-manipulator', () => {
  // Returns the requested format in place of an image, so the result shows which one the code
  // under test chose.
  const saveAsync = async ({ format }: { format: string }) => ({ uri: format, base64: format });
  const image = { width: 1, height: 1, saveAsync, release: () => {} };
  const context = { renderAsync: async () => image, release: () => {} };
  return { ImageManipulator: { manipulate: () => context }, SaveFormat: { JPEG: 'jpeg', PNG: 'png' } };
});

/**
 * Only the beginning of a file. The digit completes one byte of it: 6 gives `06`, for the case
 * with transparent parts, and 2 gives `02`, for the one without.
 */
const png = (colours: number) =>
  Buffer.from(`89504e470d0a1a0a0000000d494844520000000100000001080${colours}000000`, 'hex');
const webp = (flags: string) =>
  Buffer.from(`52494646ff00000057454250565038580a000000${flags}000000ff0300ff0300`, 'hex');
const jpeg = Buffer.from('ffd8ffe000104a46494600010100000100010000ffdb004300080606070605', 'hex');
/**
 * Only Android needs the detour over PNG. On iOS, each of the cases below ends as JPEG.
 */
const onAndroid = Platform.OS === 'android' ? 'png' : 'jpeg';

test.each([
  ['with transparent parts', png(6), onAndroid],
  ['without any', png(2), 'jpeg'],
  ['from a camera', jpeg, 'jpeg'],
  ['of the web with transparent parts', webp('10'), onAndroid],
  ['of the web with notes of the camera', webp('08'), 'jpeg'],
])('an image %s', async (_kind, bytes, format) => {
  // The type in the address names no real format, so the decision has to come from the bytes.
  const source = `data:image/any;base64,${bytes.toString('base64')}`;
  const encoded = await encodeImage(source, 0.8, (size) => size);
  expect(encoded).toEqual({ uri: format, data: format, mime: `image/${format}` });
});
