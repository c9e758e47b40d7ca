import { File, FileMode } from 'expo-file-system';
import { ImageManipulator, type ImageRef, SaveFormat } from 'expo-image-manipulator';
import { Platform } from 'react-native';
import { decodeBase64 } from '@/encryption/base64';
import type { EncodedImage, ImageResize, ImageSource, PixelSize } from './imageEncoder';

export type { EncodedImage, ImageResize, ImageSource, PixelSize };

const HEADER_BYTES = 30;
const HEADER_BASE64_CHARS = (HEADER_BYTES / 3) * 4;
const OPAQUE_PNG_COLOURS = [0, 2];
/** Where a WebP of each form says whether it has transparent parts, always by the same bit. One of any other form has none. */
const WEBP_ALPHA_BYTES = new Map([
  ['VP8X', 20],
  ['VP8L', 24],
]);
const WEBP_ALPHA_BIT = 0x10;

export async function encodeImage(
  source: ImageSource,
  quality: number,
  sizeFor: (size: PixelSize) => PixelSize,
): Promise<EncodedImage> {
  if (typeof source !== 'string') throw new Error('Phones name an image by its address');
  const whole = await render(source);
  try {
    const size = sizeFor(whole);
    const isWhole = size.width === whole.width && size.height === whole.height;
    const image = isWhole ? whole : await render(whole, size);
    try {
      const format = formatFor(source);
      const { uri, base64 = '' } = await image.saveAsync({ format, compress: quality, base64: true });
      return { uri, data: base64, mime: format === SaveFormat.PNG ? 'image/png' : 'image/jpeg' };
    } finally {
      if (!isWhole) image.release();
    }
  } finally {
    whole.release();
  }
}

export async function shrinkImage(uri: string, to: ImageResize, quality: number): Promise<string> {
  const image = await render(uri, to);
  try {
    return (await image.saveAsync({ format: formatFor(uri), compress: quality })).uri;
  } finally {
    image.release();
  }
}

/** Decoded photos are large: whoever gets one releases it, rather than leave that to the garbage collector. */
async function render(source: string | ImageRef, size?: PixelSize | ImageResize): Promise<ImageRef> {
  const context = ImageManipulator.manipulate(source);
  try {
    return await (size ? context.resize(size) : context).renderAsync();
  } finally {
    context.release();
  }
}

/** In a JPEG, Android paints what is transparent black, where iOS and browsers paint it white. */
function formatFor(source: string): SaveFormat {
  if (Platform.OS !== 'android') return SaveFormat.JPEG;
  try {
    return mayBeTransparent(headerOf(source)) ? SaveFormat.PNG : SaveFormat.JPEG;
  } catch {
    // The encoder reads more kinds of addresses, and most images are photos.
    return SaveFormat.JPEG;
  }
}

function mayBeTransparent(header: Uint8Array): boolean {
  const kind = String.fromCharCode(...header.subarray(0, 16));
  // The colours of a PNG are opaque if they are plain grey or RGB.
  if (kind.startsWith('\x89PNG')) return !OPAQUE_PNG_COLOURS.includes(header[25] ?? 0);
  if (!kind.startsWith('RIFF')) return kind.startsWith('GIF');
  const alphaByte = WEBP_ALPHA_BYTES.get(kind.slice(12));
  return alphaByte !== undefined && ((header[alphaByte] ?? 0) & WEBP_ALPHA_BIT) !== 0;
}

function headerOf(source: string): Uint8Array {
  if (source.startsWith('data:')) {
    const start = source.indexOf(',') + 1;
    return decodeBase64(source.slice(start, start + HEADER_BASE64_CHARS));
  }
  const file = new File(source).open(FileMode.ReadOnly);
  try {
    return file.readBytes(HEADER_BYTES);
  } finally {
    file.close();
  }
}
