import { useSyncExternalStore } from 'react';
import { fileCacheGeneration, onFileCacheScopeInvalidation } from '@/sync/cache/fileCacheStore';

/** Changes with the account. A preview with this in its key drops the files of the previous account. */
export function useFileCacheGeneration(): number {
  return useSyncExternalStore(onFileCacheScopeInvalidation, fileCacheGeneration, fileCacheGeneration);
}
