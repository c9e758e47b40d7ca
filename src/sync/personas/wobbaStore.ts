/** The personas of one machine, the persona machine, and which of them the user has open. It follows that machine. */
import { create } from 'zustand';
import { resolveWobbaMachineId } from '@/sync/machines/machineSelection';
import { withEntry, withoutEntry } from '@/utils/mapEntries';
import { mobileCacheGeneration } from '../cache/cacheScope';
import { loadHomeMachineId, loadWobbaList, saveHomeMachineId } from '../cache/wobbaHomeSnapshot';
import { WobbaSchema } from '../ops/wobbas';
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

/** The key of the list of personas in `failures`: no persona's id is empty. */
export const WOBBA_LIST = '';

type Projection = {
  /** Until the machine has sent its personas, those that the device has stored. */
  wobbas: readonly WobbaRecord[];
  threadsByWobba: ThreadsByWobba;
  /** The folders that each persona has worked in, as the machine reports them. */
  touchedWorkspacesByWobba: ReadonlyMap<string, readonly TouchedWorkspace[]>;
  openThread: OpenThreadRef | null;
  /** The persona whose home was focused last. */
  currentWobbaId: string | null;
  /** The persona that the root home shows, while that is mounted. */
  rootWobbaId: string | null;
  /** Whether the machine has sent its personas. */
  isListed: boolean;
  /** The errors with which the last loads failed: of the list of personas, and of a persona's threads by its id. */
  failures: ReadonlyMap<string, unknown>;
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
  /** Data that was read earlier stays valid. */
  noteFailure(what: string, error: unknown): void;
};

const EMPTY_PROJECTION: Projection = {
  wobbas: [],
  threadsByWobba: new Map(),
  touchedWorkspacesByWobba: new Map(),
  openThread: null,
  currentWobbaId: null,
  rootWobbaId: null,
  isListed: false,
  failures: new Map(),
};

export const useWobbaStore = create<WobbaStoreState>()((set, get) => {
  /** Lists are fetched again and again: data that has not changed notifies no subscriber. */
  function write<Field extends keyof Projection>(field: Field, value: Projection[Field]): void {
    const current: Projection[Field] = get()[field];
    if (reuseIfEqual(current, value) !== current) set({ [field]: value });
  }

  return {
    ...EMPTY_PROJECTION,
    machineId: '',
    snapshotVersion: 0,
    setWobbas(wobbas) {
      write('wobbas', wobbas);
      write('isListed', true);
      write('failures', withoutEntry(get().failures, WOBBA_LIST));
    },
    upsertWobba: (wobba) =>
      write('wobbas', [...get().wobbas.filter(({ id }) => id !== wobba.id), wobba].sort(defaultThenOldest)),
    removeWobba: (id) => set((state) => withoutWobba(state, id)),
    setThreads(wobbaId, threads) {
      write('threadsByWobba', withList(get().threadsByWobba, wobbaId, threads));
      write('failures', withoutEntry(get().failures, wobbaId));
    },
    setTouchedWorkspaces: (wobbaId, workspaces) =>
      write('touchedWorkspacesByWobba', withList(get().touchedWorkspacesByWobba, wobbaId, workspaces)),
    setOpenThread: (thread) => write('openThread', thread),
    setCurrentWobbaId: (id) => write('currentWobbaId', id),
    setRootWobbaId: (id) => write('rootWobbaId', id),
    noteSnapshotChanged: () => set({ snapshotVersion: get().snapshotVersion + 1 }),
    noteFailure(what, error) {
      const { isListed, threadsByWobba, failures } = get();
      const isKnown = what === WOBBA_LIST ? isListed : threadsByWobba.has(what);
      if (!isKnown) set({ failures: withEntry(failures, what, error) });
    },
  };
});

let seenAccount = mobileCacheGeneration();

export function bindWobbaMachine(machineId: string): void {
  const current = useWobbaStore.getState();
  const isOther = current.machineId !== machineId;
  // The stored list belongs to an account, which may become known only after the machine.
  const isOtherAccount = seenAccount !== mobileCacheGeneration();
  if (!isOther && !isOtherAccount) return;
  seenAccount = mobileCacheGeneration();
  const wobbas = loadWobbaList(machineId).flatMap((wobba) => WobbaSchema.safeParse(wobba).data ?? []);
  if (isOther) useWobbaStore.setState({ ...EMPTY_PROJECTION, machineId, wobbas });
  else if (!current.isListed) useWobbaStore.setState({ wobbas });
}

/** Whether this machine's answers belong in the store. The first machine that answers an unbound store gets it. */
export function ownsProjection(machineId: string): boolean {
  if (!useWobbaStore.getState().machineId) bindWobbaMachine(machineId);
  return useWobbaStore.getState().machineId === machineId;
}

/**
 * Until the server has sent the machines, this is the last one that was used, as without a network. Empty while none
 * is known.
 */
export function wobbaMachineIdFromState(state: StorageState): string {
  const machineId = resolveWobbaMachineId({
    machines: state.isDataReady ? fleetOrder(state.machines) : [],
    localMachineId: state.localMachineId,
    selectedMachineIdFilter: state.localSettings.selectedMachineIdFilter,
    machinesReady: state.isDataReady,
  });
  if (machineId || state.isDataReady) return machineId;
  const last = loadHomeMachineId();
  // Another window may have used another machine since.
  return (last && state.localSettings.selectedMachineIdFilter) || last;
}

function followPersonaMachine(state: StorageState): void {
  const machineId = wobbaMachineIdFromState(state);
  if (!machineId) return;
  bindWobbaMachine(machineId);
  if (state.isDataReady) saveHomeMachineId(machineId);
}

followPersonaMachine(storage.getState());
storage.subscribe(followPersonaMachine);

function defaultThenOldest(a: WobbaRecord, b: WobbaRecord): number {
  return Number(b.isDefault) - Number(a.isDefault) || (a.createdAt ?? '').localeCompare(b.createdAt ?? '');
}

function withList<List>(lists: ReadonlyMap<string, List>, id: string, list: List): ReadonlyMap<string, List> {
  const current = lists.get(id);
  return reuseIfEqual(current, list) === current ? lists : new Map(lists).set(id, list);
}

function withoutWobba(state: Projection, id: string): Partial<Projection> {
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
