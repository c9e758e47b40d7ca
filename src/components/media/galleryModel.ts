import type { DisplayImage } from '@/sync/transcript/reducer/reducerTypes';

/** One image of one message. */
export type GalleryItem = { key: string; image: DisplayImage };

export function chatGalleryImageKey(messageId: string, index: number): string {
  return `${messageId}:${index}`;
}
