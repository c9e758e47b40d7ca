import { useSyncExternalStore } from 'react';
import { getServerUrl, subscribeServerConfig } from '@/sync/server/serverConfig';

/**
 * The address of the current server. Derive what depends on it from this value, since the compiler would cache a plain
 * call.
 */
export function useServerUrl(): string {
  return useSyncExternalStore(subscribeServerConfig, getServerUrl, getServerUrl);
}
