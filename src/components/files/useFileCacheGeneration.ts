import { useSyncExternalStore } from 'react';
import { fileCacheGeneration, onFileCacheScopeInvalidation } from '@/sync/cache/fileCacheStore';

/** Changes with the account. A preview that has it in its key drops the files of the account before. */
export function useFileCacheGeneration(): number {
  return useSyncExternalStore(onFileCacheScopeInvalidation, fileCacheGeneration, fileCacheGeneration);
}
