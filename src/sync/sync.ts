/**
 * The sync engine: keeps the connection to the server open while somebody is signed in, and the store's
 * machines as the server knows them.
 */
import { installAuthPorts } from '@/auth/authPorts';
import type { AuthCredentials } from '@/auth/credentials';
import { canUseCloudServerAccess } from '@/config/runtimeCapabilities';
import { apiSocket } from '@/sync/apiSocket';
import { getServerUrl } from '@/sync/server/serverConfig';
import { storage } from '@/sync/store/storage';
import { frontendLog } from '@/utils/tauri';
import { fetchMachines } from './engine/machinesRefresh';

class Sync {
  private credentials: AuthCredentials | null = null;
  private subscribed = false;
  /** Counts the refreshes of the machines: only the newest one's answer is written. */
  private machinesRun = 0;

  start(credentials: AuthCredentials | null): void {
    this.subscribe();
    this.setCredentials(credentials);
  }

  setCredentials(credentials: AuthCredentials | null): void {
    this.credentials = credentials;
    if (credentials && canUseCloudServerAccess(credentials.accessToken)) {
      apiSocket.initialize({ endpoint: getServerUrl(), token: credentials.accessToken });
    } else {
      apiSocket.disconnect();
    }
  }

  /** Fails when the machines can't be read; the store then keeps those it has. */
  async refreshMachines(): Promise<void> {
    const run = ++this.machinesRun;
    const owner = this.credentials?.userId;
    const machines = await fetchMachines();
    if (run !== this.machinesRun || owner !== this.credentials?.userId) return;
    storage.getState().applyMachines(machines, true);
    storage.getState().applyReady();
  }

  private subscribe(): void {
    if (this.subscribed) return;
    this.subscribed = true;
    apiSocket.onStatusChange((status) => storage.getState().setSocketStatus(status));
    apiSocket.onReconnected(() => this.refreshQuietly());
    apiSocket.onMessage('update', () => this.refreshQuietly());
    apiSocket.onMessage('ephemeral', (payload) => {
      if (isMachineActivity(payload)) this.refreshQuietly();
    });
  }

  /** For the server's hints: the next one, or the next connection, asks again. */
  private refreshQuietly(): void {
    this.refreshMachines().catch((error) => frontendLog(`[sync] machines: ${error}`, 'warn'));
  }
}

export const sync = new Sync();

export async function syncCreate(credentials: AuthCredentials): Promise<void> {
  sync.start(credentials);
}

export async function syncRestore(credentials: AuthCredentials): Promise<void> {
  sync.start(credentials);
}

export async function syncInitLocalMode(credentials: AuthCredentials | null): Promise<void> {
  sync.start(credentials);
}

export function syncSetLocalModeCredentials(credentials: AuthCredentials | null): void {
  sync.setCredentials(credentials);
}

installAuthPorts({ syncCreate, syncSetLocalModeCredentials });

function isMachineActivity(payload: unknown): boolean {
  return (
    typeof payload === 'object' &&
    payload !== null &&
    'type' in payload &&
    payload.type === 'machine-activity'
  );
}
