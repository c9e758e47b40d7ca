/** The two hosts that own the credentials where they are present: the desktop shell and the embedded Android host. */
import { callAndroidOwnerRpc, hasEmbeddedAndroidDaemon } from '@/platform/androidHost';
import { insideDesktopHost, invokeDesktopHost } from '@/platform/desktopHost';

/** The record in which the app hands credentials to a host. Times are epoch ms. */
export type HostAuthRecord = {
  accessToken: string;
  refreshToken: string;
  userId: string;
  accessExpiresAtMs: number;
  refreshExpiresAtMs: number;
  machineId: string | null;
  /** The issuer of the tokens. */
  serverUrl: string;
};

/** Answers come from another process and must be checked by the caller. */
export type AuthHost = {
  /** How long a first read waits for a host that is still starting. */
  readBudgetMs: number;
  read(): Promise<unknown>;
  save(record: HostAuthRecord): Promise<unknown>;
  clear(): Promise<unknown>;
  /** The host knows from the presented token whether it has renewed already. */
  renew(presentedAccessToken: string): Promise<unknown>;
};

const desktopHost: AuthHost = {
  readBudgetMs: 3_000,
  read: () => invokeDesktopHost('norvo_auth_get_credentials'),
  save: (record) => invokeDesktopHost('norvo_auth_save_credentials', { args: record }),
  clear: () => invokeDesktopHost('norvo_auth_clear_credentials'),
  renew: (presentedAccessToken) =>
    invokeDesktopHost('norvo_auth_force_refresh_now', { presentedAccessToken }),
};

const androidHost: AuthHost = {
  readBudgetMs: 20_000,
  read: () => callAndroidOwnerRpc('auth-get-credentials'),
  save: (record) => callAndroidOwnerRpc('auth-save-credentials', record),
  clear: () => callAndroidOwnerRpc('auth-clear-credentials'),
  renew: (presentedAccessToken) => callAndroidOwnerRpc('auth-force-refresh-now', { presentedAccessToken }),
};

export function authHost(): AuthHost | null {
  if (insideDesktopHost()) return desktopHost;
  return hasEmbeddedAndroidDaemon() ? androidHost : null;
}
