/** The personas of one machine, the persona machine, and which of them the user has open. It follows that machine. */
import { create } from 'zustand';
import { resolveWobbaMachineId } from '@/utils/machineSelection';
import { fleetOrder } from '../store/machineHooks';
import { storage } from '../store/storage';
import type { StorageState } from '../store/types';
import {
  type OpenThreadRef,
  reuseIfEqual,
  type ThreadsByWobba,
  type TouchedWorkspace,
  type WobbaRecord,
  type WobbaThread,
} from './wobbaRecords';

type Projection = {
  wobbas: readonly WobbaRecord[];
  threadsByWobba: ThreadsByWobba;
  /** The folders that each persona has worked in, as the machine tells them. */
  touchedWorkspacesByWobba: ReadonlyMap<string, readonly TouchedWorkspace[]>;
  openThread: OpenThreadRef | null;
  /** The persona whose home was focused last. */
  currentWobbaId: string | null;
  /** The persona that the root home shows, while that is mounted. */
  rootWobbaId: string | null;
};

export type WobbaStoreState = Projection & {
  /** Empty until a persona machine is known. */
  machineId: string;
  /** Rises whenever a home snapshot on the device changes. */
  snapshotVersion: number;
  setWobbas(wobbas: readonly WobbaRecord[]): void;
  upsertWobba(wobba: WobbaRecord): void;
  removeWobba(id: string): void;
  setThreads(wobbaId: string, threads: readonly WobbaThread[]): void;
  setTouchedWorkspaces(wobbaId: string, workspaces: readonly TouchedWorkspace[]): void;
  setOpenThread(thread: OpenThreadRef | null): void;
  setCurrentWobbaId(id: string | null): void;
  setRootWobbaId(id: string | null): void;
  noteSnapshotChanged(): void;
};

const EMPTY_PROJECTION: Projection = {
  wobbas: [],
  threadsByWobba: new Map(),
  touchedWorkspacesByWobba: new Map(),
  openThread: null,
  currentWobbaId: null,
  rootWobbaId: null,
};

export const useWobbaStore = create<WobbaStoreState>()((set, get) => {
  /** Lists are fetched again and again; what has not changed wakes nobody. */
  function write<Field extends keyof Projection>(field: Field, value: Projection[Field]): void {
    const held: Projection[Field] = get()[field];
    if (reuseIfEqual(held, value) !== held) set({ [field]: value });
  }

  return {
    ...EMPTY_PROJECTION,
    machineId: '',
    snapshotVersion: 0,
    setWobbas: (wobbas) => write('wobbas', wobbas),
    upsertWobba: (wobba) =>
      write('wobbas', [...get().wobbas.filter(({ id }) => id !== wobba.id), wobba].sort(defaultThenOldest)),
    removeWobba: (id) => set((state) => withoutWobba(state, id)),
    setThreads: (wobbaId, threads) =>
      write('threadsByWobba', withList(get().threadsByWobba, wobbaId, threads)),
    setTouchedWorkspaces: (wobbaId, workspaces) =>
      write('touchedWorkspacesByWobba', withList(get().touchedWorkspacesByWobba, wobbaId, workspaces)),
    setOpenThread: (thread) => write('openThread', thread),
    setCurrentWobbaId: (id) => write('currentWobbaId', id),
    setRootWobbaId: (id) => write('rootWobbaId', id),
    noteSnapshotChanged: () => set({ snapshotVersion: get().snapshotVersion + 1 }),
  };
});

export function bindWobbaMachine(machineId: string): void {
  if (useWobbaStore.getState().machineId !== machineId) {
    useWobbaStore.setState({ ...EMPTY_PROJECTION, machineId });
  }
}

/** Whether this machine's answers belong in the store. The first machine that answers an unbound store gets it. */
export function ownsProjection(machineId: string): boolean {
  if (!useWobbaStore.getState().machineId) bindWobbaMachine(machineId);
  return useWobbaStore.getState().machineId === machineId;
}

/** Empty while it can't be told. */
export function wobbaMachineIdFromState(state: StorageState): string {
  return resolveWobbaMachineId({
    machines: state.isDataReady ? fleetOrder(state.machines) : [],
    localMachineId: state.localMachineId,
    selectedMachineIdFilter: state.localSettings.selectedMachineIdFilter,
    machinesReady: state.isDataReady,
  });
}

function followPersonaMachine(state: StorageState): void {
  const machineId = wobbaMachineIdFromState(state);
  if (machineId) bindWobbaMachine(machineId);
}

followPersonaMachine(storage.getState());
storage.subscribe(followPersonaMachine);

function defaultThenOldest(a: WobbaRecord, b: WobbaRecord): number {
  return Number(b.isDefault) - Number(a.isDefault) || (a.createdAt ?? '').localeCompare(b.createdAt ?? '');
}

function withList<List>(lists: ReadonlyMap<string, List>, id: string, list: List): ReadonlyMap<string, List> {
  const held = lists.get(id);
  return reuseIfEqual(held, list) === held ? lists : new Map(lists).set(id, list);
}

function withoutWobba(state: Projection, id: string): Projection {
  const without = <List>(lists: ReadonlyMap<string, List>) =>
    new Map([...lists].filter(([key]) => key !== id));
  return {
    wobbas: state.wobbas.filter((wobba) => wobba.id !== id),
    threadsByWobba: without(state.threadsByWobba),
    touchedWorkspacesByWobba: without(state.touchedWorkspacesByWobba),
    openThread: state.openThread?.wobbaId === id ? null : state.openThread,
    currentWobbaId: state.currentWobbaId === id ? null : state.currentWobbaId,
    rootWobbaId: state.rootWobbaId === id ? null : state.rootWobbaId,
  };
}
