/** Shrinks images for the chat, one at a time, since decoding a photo takes a phone's whole memory budget. */
import { type ImageResize, shrinkImage } from '@/platform/imageEncoder';
import { imagePixelSizeFromBase64, type PixelSize } from '@/utils/imagePixelSize';
import { createLimitedQueue } from './limitedQueue';

/** The length of a thumbnail's shorter side. */
const CHAT_THUMB_TARGET_PX = 360;
const JPEG_QUALITY = 0.8;

const thumbQueue = createLimitedQueue(1);

/** Null for an image that is small enough. */
export function thumbResize(size: PixelSize | null, target = CHAT_THUMB_TARGET_PX): ImageResize | null {
  if (size && Math.min(size.width, size.height) <= target) return null;
  return size && size.width > size.height ? { height: target } : { width: target };
}

/** Returns the whole image when it can't or needn't be shrunk. */
export async function encodeChatThumb(
  base64: string,
  mimeType: string,
  signal?: AbortSignal,
): Promise<string> {
  const whole = `data:${mimeType};base64,${base64}`;
  const resize = thumbResize(imagePixelSizeFromBase64(base64));
  if (!resize) return whole;
  try {
    return await thumbQueue.schedule(() => shrinkImage(whole, resize, JPEG_QUALITY), signal);
  } catch (error) {
    if (signal?.aborted) throw error;
    return whole;
  }
}
