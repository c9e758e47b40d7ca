/** The top of the directory in which `cacheFiles` and the system's libraries keep the app's cache. */
import type { DeviceCacheEntry } from '@/utils/deviceCachePlan';

/** Empty in a browser without private files. Entries that can't be read are left out. */
export async function listCacheEntries(): Promise<DeviceCacheEntry[]> {
  const root = await openRoot();
  if (!root) return [];
  const entries: DeviceCacheEntry[] = [];
  for await (const handle of root.values()) {
    const bytes = await sizeOf(handle).catch(() => null);
    if (bytes !== null) entries.push({ name: handle.name, isDirectory: handle.kind === 'directory', bytes });
  }
  return entries;
}

/** An entry that is in use stays. */
export async function deleteCacheEntries(unwanted: readonly DeviceCacheEntry[]): Promise<void> {
  const root = await openRoot();
  await Promise.allSettled(unwanted.map(({ name }) => root?.removeEntry(name, { recursive: true })));
}

/** Browsers cache the images of pages themselves. */
export async function clearImageDiskCache(): Promise<void> {}

async function openRoot(): Promise<FileSystemDirectoryHandle | null> {
  // A private window may refuse the whole store.
  return (await globalThis.navigator?.storage?.getDirectory?.().catch(() => null)) ?? null;
}

async function sizeOf(handle: FileSystemDirectoryHandle | FileSystemFileHandle): Promise<number> {
  if (handle.kind === 'file') return (await handle.getFile()).size;
  let bytes = 0;
  for await (const inner of handle.values()) bytes += await sizeOf(inner);
  return bytes;
}
