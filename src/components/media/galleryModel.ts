/** The images of a gallery, and which of them to preload. */
import { shownFileName } from '@/sync/attachments/fileNames';
import type { DisplayImage, DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { t } from '@/text';

/** One image of one message. */
export type GalleryItem = { key: string; image: DisplayImage };

/** `startIndex` is -1 when the image to start with is not among the items. */
export type GallerySelection = { items: readonly GalleryItem[]; startIndex: number };

export type GalleryStep = -1 | 1;

/** The distance that a finger must move to turn the page. */
const SWIPE_MIN = 48;

export function chatGalleryImageKey(messageId: string, index: number): string {
  return `${messageId}:${index}`;
}

export function messageGalleryEntries(
  messageId: string,
  images: readonly DisplayImage[] | null | undefined,
): GalleryItem[] {
  return images?.map((image, index) => ({ key: chatGalleryImageKey(messageId, index), image })) ?? [];
}

/** All images of a conversation, the oldest first. */
export function chatGalleryImages(messages: readonly DisplayMessage[]): GalleryItem[] {
  return messages.flatMap((message) =>
    'images' in message ? messageGalleryEntries(message.id, message.images) : [],
  );
}

/** Uses the fallback items for an image that isn't part of the loaded conversation. */
export function pickGalleryItems(
  items: readonly GalleryItem[],
  startKey: string | undefined,
  fallbackItems: readonly GalleryItem[] = [],
): GallerySelection {
  if (startKey === undefined) return { items, startIndex: -1 };
  const indexIn = (list: readonly GalleryItem[]) => list.findIndex(({ key }) => key === startKey);
  const startIndex = indexIn(items);
  return startIndex >= 0
    ? { items, startIndex }
    : { items: fallbackItems, startIndex: indexIn(fallbackItems) };
}

export function clampGalleryIndex(index: number, count: number): number {
  return Math.max(0, Math.min(count - 1, index));
}

/** Returns null for a step beyond the first or the last image. */
export function stepGalleryIndex(index: number, count: number, delta: GalleryStep): number | null {
  const next = index + delta;
  return next >= 0 && next < count ? next : null;
}

/** The current image comes first, and then the next one in the reader's direction. */
export function galleryLoadWindow(index: number, count: number, direction: GalleryStep): number[] {
  return [index, index + direction, index - direction].filter((at) => at >= 0 && at < count);
}

export function galleryPositionLabel(index: number, count: number): string {
  return `${index + 1} / ${count}`;
}

/** Names an image for screen readers, by its file if that is known, and by its place among several. */
export function galleryImageName(
  { file_path: path }: Pick<DisplayImage, 'file_path'>,
  index: number,
  count: number,
): string {
  const label = t('i18nWobba.image');
  const text = path ? t('common.labelled', { label, value: shownFileName(path) }) : label;
  return count > 1 ? t('common.withNote', { text, note: galleryPositionLabel(index, count) }) : text;
}

/** The direction in which a finished touch turns the page. A zoomed image is only moved. */
export function gallerySwipeDirection(touch: { scale: number; dx: number; dy: number }): GalleryStep | null {
  const { scale, dx, dy } = touch;
  if (scale > 1 || Math.abs(dx) < SWIPE_MIN || Math.abs(dx) < 1.5 * Math.abs(dy)) return null;
  return dx < 0 ? 1 : -1;
}
