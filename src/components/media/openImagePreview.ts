/**
 * The picture that lies over the whole window. It belongs to no row or screen: those are taken down while it is open, when
 * a conversation goes on or the window gets another size.
 */
import { useSyncExternalStore } from 'react';
import { onFileCacheScopeInvalidation } from '@/sync/cache/fileCacheStore';
import { createListeners } from '@/utils/listeners';
import type { GalleryItem } from './galleryModel';

export type ImagePreviewRequest = {
  /** As it is shown where it was pressed. */
  uri: string;
  /** Where there is a larger form. */
  loadOriginal?: () => Promise<string>;
  /** Under which it is saved. */
  fileName?: string;
  /** For an image of a conversation: leads to all its others. */
  gallery?: {
    sessionId: string;
    startKey: string;
    /** Serve for an image that the conversation does not list. */
    fallbackItems?: readonly GalleryItem[];
  };
};

let current: ImagePreviewRequest | null = null;
const listeners = createListeners('image preview');

// With the account, its pictures go.
onFileCacheScopeInvalidation(closeImagePreview);

export function openImagePreview(request: ImagePreviewRequest): void {
  current = request;
  listeners.emit();
}

export function closeImagePreview(): void {
  current = null;
  listeners.emit();
}

export function useImagePreviewRequest(): ImagePreviewRequest | null {
  return useSyncExternalStore(listeners.subscribe, currentRequest, currentRequest);
}

function currentRequest(): ImagePreviewRequest | null {
  return current;
}
