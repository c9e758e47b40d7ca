/** The records that the session store holds. */
import type { MachineMetadata } from '@/sync/session/machineMetadata';

export type Machine = {
  id: string;
  seq: number;
  createdAt: number;
  updatedAt: number;
  active: boolean;
  /** Time of the last heartbeat. */
  activeAt: number;
  metadata: MachineMetadata | null;
  metadataVersion: number;
  hostState: unknown;
  hostStateVersion: number;
};

export type SocketStatus = 'disconnected' | 'connecting' | 'connected' | 'error';

export type StorageState = {
  machines: Record<string, Machine>;
  socketStatus: SocketStatus;
  /** The first load of the machines has finished. */
  isDataReady: boolean;
};

export type StorageActions = {
  /** With `replace`, the given machines are all there are. */
  applyMachines(machines: readonly Machine[], replace?: boolean): void;
  setSocketStatus(status: SocketStatus): void;
  applyReady(): void;
};
