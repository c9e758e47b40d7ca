/** Two personas on the machine "m", as tests need them. */
import { act } from 'react';
import { WobbaSchema } from '../ops/wobbas';
import type { Metadata } from '../session/sessionMetadata';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import type { IncomingSession, Machine, StorageState } from '../store/types';
import type { ThreadsByWobba, WobbaRecord, WobbaThread } from './wobbaRecords';
import { useWobbaStore } from './wobbaStore';

export const ROOT: WobbaRecord = { id: 'root', name: 'Wobba', isDefault: true, mainThreadId: 'root-main' };
export const XENA: WobbaRecord = {
  id: 'xena',
  name: 'Xena',
  isDefault: false,
  mainThreadId: 'xena-main',
  continuationChain: ['xena-old', 'xena-main'],
};

export function thread(threadId: string, ...aliasIds: string[]): WobbaThread {
  return { threadId, aliasIds, status: 'done', title: threadId };
}

export const THREADS: ThreadsByWobba = new Map([
  ['root', [thread('root-task')]],
  ['xena', [thread('xena-task', 'xena-alias')]],
]);

export function machineRow(id: string, active = true): Machine {
  const versions = { seq: 1, metadataVersion: 1, hostStateVersion: 1 };
  return {
    id,
    active,
    activeAt: Date.now(),
    createdAt: 1,
    updatedAt: 1,
    metadata: null,
    hostState: null,
    ...versions,
  };
}

export function resetStores(): void {
  storage.setState(storage.getInitialState());
  useWobbaStore.setState(useWobbaStore.getInitialState());
}

/** The machines "m" and "other" are online and have personas; "m" is chosen. */
export function connectMachines(): void {
  const { applyMachines, applyDaemonInfo, applyLocalSettings, applyReady } = storage.getState();
  applyLocalSettings({ selectedMachineIdFilter: 'm' });
  applyMachines([machineRow('m'), machineRow('other')], true);
  for (const id of ['m', 'other']) applyDaemonInfo(id, { version: '1', capabilities: ['wobba.v1'] });
  applyReady();
}

/** Puts these sessions into the store, and gives all that are there. */
export function storeSessions(...rows: Partial<IncomingSession>[]): StorageState['sessions'] {
  storage.getState().applySessions(rows.map(sessionRow));
  return storage.getState().sessions;
}

let metadataVersion = 0;

/** Stores the session with this metadata, while views may be drawn. */
export function putSession(id: string, metadata: Partial<Metadata> = {}): void {
  metadataVersion += 1;
  const row = { id, metadata: { path: '/work', host: 'desk', ...metadata }, metadataVersion };
  act(() => void storeSessions(row));
}

/** Makes this the only persona, while views may be drawn. */
export function putPersona(persona: object): void {
  act(() => useWobbaStore.getState().setWobbas([WobbaSchema.parse({ id: 'w', ...persona })]));
}
