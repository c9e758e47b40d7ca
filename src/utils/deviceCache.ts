/** Measures and clears what the app has cached on this device. */
import { clearImageDiskCache, deleteCacheEntries, listCacheEntries } from '@/platform/cacheDirectory';
import { purgeFileCacheKeepScope } from '@/sync/cache/fileCacheStore';
import { type DeviceCacheSummary, directDeleteTargets, summarizeDeviceCache } from './deviceCachePlan';
import { isTauri } from './tauri';

/** The desktop host looks after its own window's cache. */
export function deviceCacheSupported(): boolean {
  return !isTauri();
}

export async function scanDeviceCache(): Promise<DeviceCacheSummary> {
  return summarizeDeviceCache(await listCacheEntries());
}

/** What can't be cleared stays, as the summary then shows. */
export async function clearDeviceCache(): Promise<DeviceCacheSummary> {
  await Promise.allSettled([purgeFileCacheKeepScope(), clearImageDiskCache()]);
  await deleteCacheEntries(directDeleteTargets(await listCacheEntries()));
  return scanDeviceCache();
}
