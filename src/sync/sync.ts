/**
 * The sync engine: keeps the connection to the server open while somebody is signed in, and the store's
 * machines as the server and the daemon beside the app know them.
 */
import { z } from 'zod';
import { installAuthPorts } from '@/auth/authPorts';
import type { AuthCredentials } from '@/auth/credentials';
import { canUseCloudServerAccess } from '@/config/runtimeCapabilities';
import { apiSocket } from '@/sync/apiSocket';
import { getServerUrl } from '@/sync/server/serverConfig';
import { storage } from '@/sync/store/storage';
import { mergeMachinePresence, setPresenceTransportConnected, thawPresenceClock } from '@/utils/machineUtils';
import { frontendLog } from '@/utils/tauri';
import { fetchAccountMachines, fetchLocalMachine } from './engine/machinesRefresh';

const MachineActivitySchema = z.object({
  type: z.literal('machine-activity'),
  id: z.string(),
  active: z.boolean(),
  activeAt: z.number(),
});

class Sync {
  private credentials: AuthCredentials | null = null;
  private subscribed = false;
  /** Counts the refreshes of the machines: only the newest one's answer is written. */
  private machinesRun = 0;

  start(credentials: AuthCredentials | null): void {
    this.subscribe();
    this.setCredentials(credentials);
    this.refreshQuietly();
  }

  setCredentials(credentials: AuthCredentials | null): void {
    // An answer that is still under way belongs to the account that was.
    if (credentials?.userId !== this.credentials?.userId) this.machinesRun += 1;
    this.credentials = credentials;
    // A blank token keeps the socket closed, whoever asks for a connection later.
    apiSocket.initialize({ endpoint: getServerUrl(), token: credentials?.accessToken ?? '' });
  }

  /** Fails when the machines can't be read; the store then keeps those it has. */
  async refreshMachines(): Promise<void> {
    const run = ++this.machinesRun;
    const startedAt = Date.now();
    const [local, ofAccount] = await Promise.all([
      fetchLocalMachine(),
      canUseCloudServerAccess(this.credentials?.accessToken) ? fetchAccountMachines() : [],
    ]);
    if (run !== this.machinesRun) return;
    const { machines: held, applyMachines, applyReady } = storage.getState();
    const machines = [...(local ? [local] : []), ...ofAccount.filter(({ id }) => id !== local?.id)];
    applyMachines(
      machines.map((machine) => mergeMachinePresence(machine, held[machine.id])),
      true,
    );
    thawPresenceClock(startedAt);
    applyReady();
  }

  private subscribe(): void {
    if (this.subscribed) return;
    this.subscribed = true;
    apiSocket.onStatusChange((status) => {
      setPresenceTransportConnected(status === 'connected');
      storage.getState().setSocketStatus(status);
    });
    apiSocket.onReconnected(() => this.refreshQuietly());
    apiSocket.onMessage('update', () => this.refreshQuietly());
    apiSocket.onMessage('ephemeral', (payload) => {
      const { data: activity } = MachineActivitySchema.safeParse(payload);
      const machine = activity && storage.getState().machines[activity.id];
      if (!activity || !machine) return;
      storage
        .getState()
        .applyMachines([{ ...machine, active: activity.active, activeAt: activity.activeAt }]);
    });
  }

  /** For hints that something changed: the next one, or the next connection, asks again. */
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
