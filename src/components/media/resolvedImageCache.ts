/**
 * Caches the addresses of recently shown images. Many addresses contain the image itself, so their total length is
 * limited too.
 */
import { onFileCacheScopeInvalidation } from '@/sync/cache/fileCacheStore';

const RESOLVED_IMAGE_CACHE_MAX_ENTRIES = 64;
const RESOLVED_IMAGE_CACHE_MAX_CHARS = 8_388_608;
const ENTRY_MAX_CHARS = 2_097_152;

/** The least recently used image comes first. */
const uris = new Map<string, string>();
let chars = 0;

onFileCacheScopeInvalidation(clearResolvedImageCache);

export function cacheKey(sessionId: string, ...rest: string[]): string {
  return [sessionId, ...rest].join('\0');
}

export function getCachedResolvedImage(key: string): string | undefined {
  const uri = uris.get(key);
  if (uri !== undefined) setCachedResolvedImage(key, uri);
  return uri;
}

export function setCachedResolvedImage(key: string, uri: string): void {
  if (uri.length > ENTRY_MAX_CHARS) return;
  forget(key);
  for (const oldest of uris.keys()) {
    if (uris.size < RESOLVED_IMAGE_CACHE_MAX_ENTRIES && chars + uri.length <= RESOLVED_IMAGE_CACHE_MAX_CHARS)
      break;
    forget(oldest);
  }
  uris.set(key, uri);
  chars += uri.length;
}

export function clearResolvedImageCache(): void {
  uris.clear();
  chars = 0;
}

function forget(key: string): void {
  chars -= uris.get(key)?.length ?? 0;
  uris.delete(key);
}
