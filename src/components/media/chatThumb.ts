/** Shrinks an image for its cell in the chat, one at a time: decoding a photo takes a phone's whole memory budget. */
import { imagePixelSizeFromBase64, type PixelSize } from './imagePixelSize';
import { createLimitedQueue } from './limitedQueue';

/** Of the shorter side. */
const CHAT_THUMB_TARGET_PX = 360;
const JPEG_QUALITY = 0.8;

type Resize = { width: number } | { height: number };

const thumbQueue = createLimitedQueue(1);

/** Null for an image that is small enough. */
export function thumbResize(size: PixelSize | null, target = CHAT_THUMB_TARGET_PX): Resize | null {
  if (size && Math.min(size.width, size.height) <= target) return null;
  return size && size.width > size.height ? { height: target } : { width: target };
}

/** Gives the whole image where it can't be shrunk, or need not be. */
export async function encodeChatThumb(
  base64: string,
  mimeType: string,
  signal?: AbortSignal,
): Promise<string> {
  const whole = `data:${mimeType};base64,${base64}`;
  const resize = thumbResize(imagePixelSizeFromBase64(base64));
  if (!resize) return whole;
  try {
    return await thumbQueue.schedule(() => shrink(whole, resize), signal);
  } catch (error) {
    if (signal?.aborted) throw error;
    return whole;
  }
}

async function shrink(uri: string, resize: Resize): Promise<string> {
  const { ImageManipulator, SaveFormat } = await import('expo-image-manipulator');
  const context = ImageManipulator.manipulate(uri).resize(resize);
  try {
    const image = await context.renderAsync();
    const saved = await image
      .saveAsync({ format: SaveFormat.JPEG, compress: JPEG_QUALITY })
      .finally(() => image.release());
    return saved.uri;
  } finally {
    context.release();
  }
}
