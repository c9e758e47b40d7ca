import { useSyncExternalStore } from 'react';
import { getServerUrl, subscribeServerConfig } from '@/sync/server/serverConfig';

/** The server in force. What depends on it is derived from this value: the compiler would remember a plain call. */
export function useServerUrl(): string {
  return useSyncExternalStore(subscribeServerConfig, getServerUrl, getServerUrl);
}
