/** The full-size view of a message's images. Each block and strip has its own. */
import { useState } from 'react';
import { chatGalleryImageKey, type GalleryItem } from '@/components/media/galleryModel';
import { SessionImagePreview } from '@/components/media/SessionImagePreview';
import type { DisplayImage } from '@/sync/transcript/reducer/reducerTypes';

export type ImagePreviewRequest = {
  /** As the cell shows it. */
  uri: string;
  /** Where there is a larger form. */
  loadOriginal?: () => Promise<string>;
  galleryKey?: string;
};

export type OpenImagePreview = (
  uri: string,
  loadOriginal?: () => Promise<string>,
  galleryKey?: string,
) => void;

export function messageGalleryEntries(
  messageId: string,
  images?: readonly DisplayImage[] | null,
): GalleryItem[] {
  return images?.map((image, index) => ({ key: chatGalleryImageKey(messageId, index), image })) ?? [];
}

export function useImagePreview() {
  const [preview, setPreview] = useState<ImagePreviewRequest | null>(null);
  const openPreview: OpenImagePreview = (uri, loadOriginal, galleryKey) =>
    setPreview({ uri, loadOriginal, galleryKey });
  return { preview, openPreview, close: () => setPreview(null) };
}

type ImagePreviewHostProps = {
  sessionId: string;
  preview: ImagePreviewRequest | null;
  onClose: () => void;
  fallbackItems?: readonly GalleryItem[];
};

export function ImagePreviewHost({ preview, ...rest }: ImagePreviewHostProps) {
  if (!preview) return null;
  const { uri, loadOriginal, galleryKey } = preview;
  return <SessionImagePreview {...rest} uri={uri} loadOriginal={loadOriginal} startKey={galleryKey} />;
}
