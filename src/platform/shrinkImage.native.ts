/*
 * Resizes an image and saves it as a JPEG file, releasing the native objects by hand.
 */
import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import type { ImageResize } from './shrinkImage';

export type { ImageResize };

export async function shrinkImage(uri: string, to: ImageResize, quality: number): Promise<string> {
  const context = ImageManipulator.manipulate(uri).resize(to);
  try {
    const image = await context.renderAsync();
    // The image is released once saving has ended, even in failure; the outer `finally` covers a
    // failed rendering.
    const saved = await image
      .saveAsync({ format: SaveFormat.JPEG, compress: quality })
      .finally(() => image.release());
    return saved.uri;
  } finally {
    context.release();
  }
}
