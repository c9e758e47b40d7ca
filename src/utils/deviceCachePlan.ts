/** Which parts of the app's cache directory may be deleted: everything that is fetched or created again when needed. */

/** An entry at the top of the cache directory. */
export type DeviceCacheEntry = {
  name: string;
  isDirectory: boolean;
  /** For a directory, the size of everything in it. */
  bytes: number;
};

type DeviceCacheBucket = 'sessionFiles' | 'images' | 'temp' | 'other';

export type DeviceCacheSummary = {
  totalBytes: number;
  /** All but `other`, which the system manages. */
  cleanableBytes: number;
  buckets: Record<DeviceCacheBucket, number>;
};

const DIRECTORIES = new Map<string, DeviceCacheBucket>([
  ['session-files', 'sessionFiles'],
  // Where the libraries behind expo-image keep what they have downloaded, on Android and on iOS.
  ['image_manager_disk_cache', 'images'],
  ['com.hackemist.SDImageCache', 'images'],
  // Copies that Expo's pickers and image editor leave behind.
  ['DocumentPicker', 'temp'],
  ['ImagePicker', 'temp'],
  ['ImageManipulator', 'temp'],
]);

export function classifyEntry({ name, isDirectory }: DeviceCacheEntry): DeviceCacheBucket {
  if (isDirectory) return DIRECTORIES.get(name) ?? 'other';
  return name.startsWith('.') ? 'other' : 'temp';
}

/** The session files and the images have owners that clear them. */
export function directDeleteTargets(entries: readonly DeviceCacheEntry[]): DeviceCacheEntry[] {
  return entries.filter((entry) => classifyEntry(entry) === 'temp');
}

export function summarizeDeviceCache(entries: readonly DeviceCacheEntry[]): DeviceCacheSummary {
  const buckets = { sessionFiles: 0, images: 0, temp: 0, other: 0 };
  for (const entry of entries) {
    if (Number.isFinite(entry.bytes) && entry.bytes > 0) buckets[classifyEntry(entry)] += entry.bytes;
  }
  const cleanableBytes = buckets.sessionFiles + buckets.images + buckets.temp;
  return { totalBytes: cleanableBytes + buckets.other, cleanableBytes, buckets };
}

/** Never negative, though the cache may have grown meanwhile. */
export function freedBytes(before: DeviceCacheSummary, after: DeviceCacheSummary): number {
  return Math.max(0, before.cleanableBytes - after.cleanableBytes);
}
