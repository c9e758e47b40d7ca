/**
 * What signing in and out starts elsewhere: in the sync engine, with the managed model keys, and the app's reload.
 * `components/shell/boot/installPorts.ts` connects them at the start.
 */
import { clearFileCache } from '@/sync/cache/fileCacheStore';
import type { AuthCredentials } from './credentials';

export type AuthPorts = {
  /** Hands the sync engine the credentials for its connection; null takes them away. */
  syncSetLocalModeCredentials(credentials: AuthCredentials | null): void;
  /** Starts the sync engine for a fresh sign-in; settles when it has started. */
  syncCreate(credentials: AuthCredentials): Promise<void>;
  prefetchManagedLlmKeys(): Promise<void>;
  clearManagedLlmKeys(): Promise<void>;
  clearFileCache(): Promise<void>;
  /** Asks the server to stop sending the account's notifications to this device. */
  endNotifications(): Promise<void>;
  reloadApp(): Promise<void>;
  /**
   * Called before a sign-in deletes another account's records from the device. Rejects with a cancelled sign-in if the user
   * would rather keep what that account has not sent yet.
   */
  confirmReplacedAccount(): Promise<void>;
};

export const authPorts: AuthPorts = {
  syncSetLocalModeCredentials: () => {},
  syncCreate: async () => {},
  prefetchManagedLlmKeys: async () => {},
  clearManagedLlmKeys: async () => {},
  clearFileCache,
  endNotifications: async () => {},
  reloadApp: async () => {},
  confirmReplacedAccount: async () => {},
};

export function installAuthPorts(ports: Partial<AuthPorts>): void {
  Object.assign(authPorts, ports);
}
