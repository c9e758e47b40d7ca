import { ImageManipulator, type ImageRef, SaveFormat } from 'expo-image-manipulator';
import type { EncodedJpeg, ImageResize, ImageSource, PixelSize } from './imageEncoder';

export type { EncodedJpeg, ImageResize, ImageSource, PixelSize };

export async function encodeJpeg(
  source: ImageSource,
  quality: number,
  sizeFor: (size: PixelSize) => PixelSize,
): Promise<EncodedJpeg> {
  if (typeof source !== 'string') throw new Error('Phones name an image by its address');
  const whole = await render(source);
  try {
    const size = sizeFor(whole);
    const isWhole = size.width === whole.width && size.height === whole.height;
    const image = isWhole ? whole : await render(whole, size);
    try {
      const options = { format: SaveFormat.JPEG, compress: quality, base64: true };
      const { uri, base64 = '' } = await image.saveAsync(options);
      return { uri, data: base64 };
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
    return (await image.saveAsync({ format: SaveFormat.JPEG, compress: quality })).uri;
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
