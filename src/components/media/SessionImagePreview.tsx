/** Shows an image over the whole window; from one of a conversation it leads to all the others there. */
import { useState } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { storage } from '@/sync/store/storage';
import { chatGalleryImages, type GallerySelection, pickGalleryItems } from './galleryModel';
import { ImagePreviewModal } from './ImagePreviewModal';
import { type ResolvedImage, resolveChatGalleryImage } from './imageSources';
import type { ImagePreviewRequest } from './openImagePreview';
import { useGalleryCursor } from './useGalleryCursor';

type SessionImagePreviewProps = ImagePreviewRequest & { onClose: () => void };

export function SessionImagePreview({ gallery, ...pressed }: SessionImagePreviewProps) {
  // What arrives while it is open would move the reader's place.
  const [selection] = useState(() => {
    if (!gallery) return null;
    const messages = storage.getState().sessionMessages.get(gallery.sessionId)?.messages ?? [];
    return pickGalleryItems(chatGalleryImages(messages), gallery.startKey, gallery.fallbackItems);
  });
  return gallery && selection && selection.startIndex >= 0 ? (
    <GalleryPreview
      {...selection}
      sessionId={gallery.sessionId}
      pressed={pressed}
      onClose={pressed.onClose}
    />
  ) : (
    <ImagePreviewModal {...pressed} visible />
  );
}

type GalleryPreviewProps = GallerySelection & {
  sessionId: string;
  pressed: ResolvedImage;
  onClose: () => void;
};

function GalleryPreview({ items, startIndex, sessionId, pressed, onClose }: GalleryPreviewProps) {
  const isSignedIn = useAuth().credentials !== null;
  const isThumbnail = Boolean(items[startIndex]?.image.file_path);
  const cursor = useGalleryCursor({
    items,
    initialIndex: startIndex,
    // A file of the session comes whole, without being asked for.
    initial: isThumbnail ? undefined : pressed,
    resolve: ({ image }, signal) => resolveChatGalleryImage(image, { sessionId, isSignedIn, signal }),
  });
  const { current, currentFailed, index } = cursor;
  // Until then its thumbnail stands in its place.
  const placeholder = index === startIndex ? pressed.uri : undefined;
  return (
    <ImagePreviewModal
      uri={current?.uri ?? placeholder ?? ''}
      loadOriginal={current?.loadOriginal}
      loading={!current && !currentFailed}
      visible
      onClose={onClose}
      gallery={cursor}
    />
  );
}
