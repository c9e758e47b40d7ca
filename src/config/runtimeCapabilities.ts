/** Which ways of running are open now: against the server with an account, or with a host on this device. */
import { isDesktopLocalModeEnabled } from '@/config/localMode';
import { isServerAvailable, isSyncServerConfigured } from '@/sync/server/serverConfig';

export type RuntimeCapabilities = { localSessions: boolean; accountAuth: boolean; cloudSync: boolean };

export function isCloudSyncEnabled(): boolean {
  return isSyncServerConfigured();
}

export function canUseCloudServerAccess(accessToken: string | null | undefined): boolean {
  return isCloudSyncEnabled() && (accessToken ?? '').trim() !== '';
}

export function getRuntimeCapabilities(): RuntimeCapabilities {
  return {
    localSessions: isDesktopLocalModeEnabled(),
    accountAuth: isServerAvailable(),
    cloudSync: isCloudSyncEnabled(),
  };
}
