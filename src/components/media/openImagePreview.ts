/**
 * The picture that is shown in the whole window. It belongs to no row or screen, because those may unmount while it is
 * open, when the conversation continues or the window's size changes.
 */
import { useSyncExternalStore } from 'react';
import { onFileCacheScopeInvalidation } from '@/sync/cache/fileCacheStore';
import { createListeners } from '@/utils/listeners';
import type { GalleryItem } from './galleryModel';

export type ImagePreviewRequest = {
  /** The address of the picture as it was pressed. */
  uri: string;
  /** Loads a larger version, if there is one. */
  loadOriginal?: () => Promise<string>;
  /** The name under which the picture is saved. */
  fileName?: string;
  /** Set for an image of a conversation, to page through its other images. */
  gallery?: {
    sessionId: string;
    startKey: string;
    /** The items for an image that isn't part of the loaded conversation. */
    fallbackItems?: readonly GalleryItem[];
  };
};

let current: ImagePreviewRequest | null = null;
const listeners = createListeners('image preview');

// An account's pictures must not stay open after it has signed out.
onFileCacheScopeInvalidation(closeImagePreview);

export function openImagePreview(request: ImagePreviewRequest): void {
  current = request;
  listeners.emit();
}

export function closeImagePreview(): void {
  current = null;
  listeners.emit();
}

export function useImagePreview(): ImagePreviewRequest | null {
  return useSyncExternalStore(listeners.subscribe, currentRequest, currentRequest);
}

function currentRequest(): ImagePreviewRequest | null {
  return current;
}
