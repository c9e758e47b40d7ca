/** Shows an image in the whole window. From an image of a conversation, the user can page through all its others. */
import { useState } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { storage } from '@/sync/store/storage';
import { chatGalleryImages, type GallerySelection, galleryImageName, pickGalleryItems } from './galleryModel';
import { ImagePreviewModal } from './ImagePreviewModal';
import { type ResolvedImage, resolveChatGalleryImage } from './imageSources';
import type { ImagePreviewRequest } from './openImagePreview';
import { useGalleryCursor } from './useGalleryCursor';

type SessionImagePreviewProps = ImagePreviewRequest & { onClose: () => void };

export function SessionImagePreview({ gallery, ...pressed }: SessionImagePreviewProps) {
  // Computed once, since images that arrive meanwhile would change the reader's position.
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
    <ImagePreviewModal {...pressed} label={galleryImageName({ file_path: pressed.fileName }, 0, 1)} visible />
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
    // Files of the session are loaded in full size at once, so the thumbnail is only a placeholder.
    initial: isThumbnail ? undefined : pressed,
    resolve: ({ image }, signal) => resolveChatGalleryImage(image, { sessionId, isSignedIn, signal }),
  });
  const { current, currentFailed, index, count } = cursor;
  // The thumbnail shows until the image has loaded.
  const placeholder = index === startIndex ? pressed.uri : undefined;
  return (
    <ImagePreviewModal
      label={galleryImageName(items[index]?.image ?? {}, index, count)}
      uri={current?.uri ?? placeholder ?? ''}
      loadOriginal={current?.loadOriginal}
      loading={!current && !currentFailed}
      visible
      onClose={onClose}
      gallery={cursor}
    />
  );
}
