/** The implementation for phones. Images that the app shows are cached by the system's image library. */
import { Directory, type File, Paths } from 'expo-file-system';
import { Image } from 'expo-image';
import type { DeviceCacheEntry } from '@/utils/deviceCachePlan';

export async function listCacheEntries(): Promise<DeviceCacheEntry[]> {
  return openEntries().flatMap((entry) => {
    try {
      return { name: nameOf(entry), isDirectory: entry instanceof Directory, bytes: entry.size ?? 0 };
    } catch {
      // The system may delete files here at any time.
      return [];
    }
  });
}

export async function deleteCacheEntries(unwanted: readonly DeviceCacheEntry[]): Promise<void> {
  const names = new Set(unwanted.map(({ name }) => name));
  for (const entry of openEntries()) {
    try {
      if (names.has(nameOf(entry))) entry.delete();
    } catch {
      // One that is in use stays, and the others still go.
    }
  }
}

export async function clearImageDiskCache(): Promise<void> {
  await Image.clearDiskCache();
}

function openEntries(): (Directory | File)[] {
  return Paths.cache.exists ? Paths.cache.list() : [];
}

/** The library returns names in URL encoding. */
function nameOf({ name }: Directory | File): string {
  return decodeURIComponent(name);
}
