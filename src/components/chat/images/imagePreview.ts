import type { GalleryItem } from '@/components/media/galleryModel';
import { openImagePreview } from '@/components/media/openImagePreview';

export type OpenImagePreview = (
  uri: string,
  loadOriginal?: () => Promise<string>,
  galleryKey?: string,
) => void;

/**
 * Returns the press handler for images of a block or a strip. `fallbackItems` are those that the conversation doesn't
 * list.
 */
export function imagePreviewOpener(
  sessionId: string,
  fallbackItems?: readonly GalleryItem[],
): OpenImagePreview {
  return (uri, loadOriginal, galleryKey) =>
    openImagePreview({
      uri,
      loadOriginal,
      gallery: galleryKey === undefined ? undefined : { sessionId, startKey: galleryKey, fallbackItems },
    });
}
