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
import { socketRecoveryDelay } from '@/sync/socket/recoveryDelay';
import { storage } from '@/sync/store/storage';
import { errorText } from '@/utils/errorText';
import { mergeMachinePresence, setPresenceTransportConnected, thawPresenceClock } from '@/utils/machineUtils';
import { frontendLog } from '@/utils/tauri';
import { fetchAccountMachines, fetchLocalMachine } from './engine/machinesRefresh';

const MachineActivitySchema = z.object({
  type: z.literal('machine-activity'),
  id: z.string(),
  active: z.boolean(),
  activeAt: z.number(),
});

const MachineUpdateSchema = z.object({ body: z.object({ t: z.enum(['new-machine', 'update-machine']) }) });

class Sync {
  private credentials: AuthCredentials | null = null;
  private subscribed = false;
  /** Counts the refreshes of the machines: only the newest one's answer is written. */
  private machinesRun = 0;
  private retry: ReturnType<typeof setTimeout> | undefined;

  start(credentials: AuthCredentials | null): void {
    this.subscribe();
    this.setCredentials(credentials);
    void this.refreshMachines();
  }

  setCredentials(credentials: AuthCredentials | null): void {
    // An answer that is still under way belongs to the account that was.
    if (credentials?.userId !== this.credentials?.userId) {
      this.machinesRun += 1;
      clearTimeout(this.retry);
    }
    this.credentials = credentials;
    // A blank token keeps the socket closed, whoever asks for a connection later.
    apiSocket.initialize({ endpoint: getServerUrl(), token: credentials?.accessToken ?? '' });
  }

  /** Asks again after growing pauses until an answer comes; the store keeps the machines it has meanwhile. */
  private async refreshMachines(attempt = 0): Promise<void> {
    clearTimeout(this.retry);
    const run = ++this.machinesRun;
    const startedAt = Date.now();
    try {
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
    } catch (error) {
      frontendLog(`[sync] machines: ${errorText(error)}`, 'warn');
      if (run !== this.machinesRun) return;
      this.retry = setTimeout(() => void this.refreshMachines(attempt + 1), socketRecoveryDelay(attempt));
    }
  }

  private subscribe(): void {
    if (this.subscribed) return;
    this.subscribed = true;
    apiSocket.onStatusChange((status) => {
      setPresenceTransportConnected(status === 'connected');
      storage.getState().setSocketStatus(status);
    });
    apiSocket.onReconnected(() => void this.refreshMachines());
    apiSocket.onMessage('update', (payload) => {
      if (MachineUpdateSchema.safeParse(payload).success) void this.refreshMachines();
    });
    apiSocket.onMessage('ephemeral', (payload) => {
      const { data: activity } = MachineActivitySchema.safeParse(payload);
      const machine = activity && storage.getState().machines[activity.id];
      if (!activity || !machine) return;
      storage
        .getState()
        .applyMachines([{ ...machine, active: activity.active, activeAt: activity.activeAt }]);
    });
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
