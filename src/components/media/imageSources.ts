/** Converts the images of a conversation, wherever they are stored, into addresses that an image view can show. */
import { createAbortError } from '@/net/abort';
import { fileCacheGeneration } from '@/sync/cache/fileCacheStore';
import {
  type AttachmentReadResult,
  type AttachmentVariant,
  isRetriableAttachmentFailure,
  readAttachmentCoalesced,
} from '@/sync/files/attachmentReads';
import type { DisplayImage } from '@/sync/transcript/reducer/reducerTypes';
import { PresentationFailure } from '@/text/presentationFailure';
import { fileExtension } from '@/utils/filePreview';
import { rememberEach } from '@/utils/remember';
import { refusalError } from '@/utils/rpcError';
import { encodeChatThumb } from './chatThumb';
import { getImageDownloadUrl } from './fileDownloadUrls';
import { createLimitedQueue } from './limitedQueue';
import { cacheKey, getCachedResolvedImage, setCachedResolvedImage } from './resolvedImageCache';
import { downloadSessionFileBytes } from './sessionFileDownload';

/** An image that can be loaded, with its key in the cache of loaded images. */
export type ImageSource = { key: string; load(signal: AbortSignal | undefined): Promise<string> };

/** An image that can be shown at once, and a function that loads a larger version, if there is one. */
export type ResolvedImage = { uri: string; loadOriginal?: () => Promise<string> };

/** Loading took too long. It may succeed once the connection is back. */
export class ImageTimeoutError extends Error {}

/** The size of the thumbnails that the server creates. */
export const SERVER_THUMBNAIL_PX = 240;

const PATH_IMAGE_MAX_CONCURRENCY = 3;
const SHOWABLE_URI = /^(?:https:\/\/|blob:|file:\/\/|data:image\/)/i;
const DEFAULT_MIME_TYPE = 'image/png';
const MIME_TYPES = new Map([
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['webp', 'image/webp'],
  ['gif', 'image/gif'],
  ['svg', 'image/svg+xml'],
]);

const pathImageQueue = createLimitedQueue(PATH_IMAGE_MAX_CONCURRENCY);

export function attachmentSource(
  objectId: string,
  messageId: string,
  sessionId: string,
  variant: AttachmentVariant,
): ImageSource {
  return {
    key: cacheKey(sessionId, messageId, objectId, variant),
    async load(signal) {
      const read = await readAttachmentCoalesced(sessionId, messageId, objectId, variant, signal);
      const uri = attachmentDisplayUri(read);
      if (uri) return uri;
      if (isRetriableAttachmentFailure(read)) throw new ImageTimeoutError(read.error);
      throw read.error
        ? refusalError(read.error)
        : new PresentationFailure('i18nFinal.imageAttachmentFailed');
    },
  };
}

export function sessionFileSource(path: string, sessionId: string, variant: AttachmentVariant): ImageSource {
  return {
    key: cacheKey(sessionId, variant, path),
    async load(signal) {
      const base64 = await pathImageQueue.schedule(
        () => downloadSessionFileBytes(sessionId, path, { signal }),
        signal,
      );
      const mimeType = mimeTypeFromPath(path);
      return variant === 'thumb' ? encodeChatThumb(base64, mimeType, signal) : imageDataUri(base64, mimeType);
    },
  };
}

/**
 * Returns the image from the cache, or loads and caches it. Nothing is cached when the account has changed meanwhile.
 */
export async function resolveImage({ key, load }: ImageSource, signal?: AbortSignal): Promise<string> {
  const cached = getCachedResolvedImage(key);
  if (cached) return cached;
  const startedIn = fileCacheGeneration();
  const uri = await load(signal);
  if (signal?.aborted || fileCacheGeneration() !== startedIn) throw createAbortError('aborted');
  setCachedResolvedImage(key, uri);
  return uri;
}

export function resolveAttachmentUri(
  objectId: string,
  messageId: string,
  sessionId: string,
  variant: AttachmentVariant,
  signal?: AbortSignal,
): Promise<string> {
  return resolveImage(attachmentSource(objectId, messageId, sessionId, variant), signal);
}

/** Loads the whole file as a data URI. */
export function resolveImagePathUri(path: string, sessionId: string, signal?: AbortSignal): Promise<string> {
  return resolveImage(sessionFileSource(path, sessionId, 'full'), signal);
}

/** Resolves any image of a message. Files of the session are loaded in full size. */
export async function resolveChatGalleryImage(
  image: DisplayImage,
  { sessionId, isSignedIn, signal }: { sessionId: string; isSignedIn: boolean; signal?: AbortSignal },
): Promise<ResolvedImage> {
  const { object_id, message_id, file_path, file_id } = image;
  if (object_id) {
    if (!message_id) throw new PresentationFailure('i18nSession.missingImageMessage');
    return {
      uri: await resolveAttachmentUri(object_id, message_id, sessionId, 'thumb', signal),
      loadOriginal: () => resolveAttachmentUri(object_id, message_id, sessionId, 'full'),
    };
  }
  const uri = ownImageUri(image);
  if (uri) return { uri };
  if (file_path) return { uri: await resolveImagePathUri(file_path, sessionId, signal) };
  if (!file_id) throw new PresentationFailure('i18nSession.imageUnavailable');
  if (!isSignedIn) throw new PresentationFailure('i18nSession.imageLogin');
  return {
    uri: await getImageDownloadUrl(file_id, SERVER_THUMBNAIL_PX),
    loadOriginal: () => getImageDownloadUrl(file_id),
  };
}

/** The address of an image that is part of the message. Cached, since its text may be megabytes long. */
export const ownImageUri = rememberEach(({ data, media_type, url }: DisplayImage) =>
  data ? imageDataUri(data, media_type) : url || null,
);

function attachmentDisplayUri({ success, uri, content, mimeType }: AttachmentReadResult): string | null {
  if (!success) return null;
  if (uri) return SHOWABLE_URI.test(uri) ? uri : null;
  return content ? imageDataUri(content, mimeType) : null;
}

export function imageDataUri(base64: string, mimeType = DEFAULT_MIME_TYPE): string {
  return `data:${mimeType};base64,${base64}`;
}

function mimeTypeFromPath(path: string): string {
  return MIME_TYPES.get(fileExtension(path)) ?? DEFAULT_MIME_TYPE;
}
