/** The work items of every persona that a view has shown, by machine and persona. */
import { create } from 'zustand';
import { withEntry } from '@/utils/mapEntries';
import type { DaemonCapabilityStatus } from '../store/machineHooks';
import { carryOverPages, EMPTY_PAGES, type LegacyRest, type WorkItemPages } from './workItemPages';
import type { WobbaWorkItemsResponse } from './workItemRecords';

export type WorkItemsEntry =
  | { state: 'loading'; data: null }
  | { state: 'error'; data: null; error: unknown }
  | {
      state: 'ok';
      data: WobbaWorkItemsResponse;
      /** The machine pages what the head leaves out. Otherwise `legacy` holds the threads that the app took out. */
      paging: boolean;
      legacy?: LegacyRest;
    };

export type WorkItemsView =
  /** With "legacy" the machine doesn't keep work items, or can't send them: views show what they can without. */
  { mode: 'legacy' } | { mode: 'loading' } | { mode: 'ok'; data: WobbaWorkItemsResponse };

type WorkItemsState = {
  entries: ReadonlyMap<string, WorkItemsEntry>;
  pages: ReadonlyMap<string, WorkItemPages>;
  set(key: string, entry: WorkItemsEntry): void;
  changePages(key: string, change: (pages: WorkItemPages) => WorkItemPages): void;
};

const LEGACY: WorkItemsView = { mode: 'legacy' };
const LOADING: WorkItemsView = { mode: 'loading' };

export const useWorkItemsStore = create<WorkItemsState>()((set, get) => ({
  entries: new Map(),
  pages: new Map(),

  /** A failed read and a late answer with an older state leave what is there. */
  set(key, entry) {
    const { entries, pages } = get();
    const stored = entries.get(key)?.data;
    if (stored && (!entry.data || entry.data.revision < stored.revision)) return;
    const current = pages.get(key);
    const carried = current && stored && entry.data ? carryOverPages(current, stored, entry.data) : current;
    set({
      entries: withEntry(entries, key, entry),
      ...(carried && carried !== current && { pages: withEntry(pages, key, carried) }),
    });
  },

  changePages(key, change) {
    const { pages } = get();
    set({ pages: withEntry(pages, key, change(pages.get(key) ?? EMPTY_PAGES)) });
  },
}));

export function workItemsKey(machineId: string, wobbaId: string): string {
  return `${machineId}\0${wobbaId}`;
}

export function workItemsView(
  status: DaemonCapabilityStatus,
  entry: WorkItemsEntry | undefined,
): WorkItemsView {
  if (status !== 'supported') return LEGACY;
  if (entry?.data) return { mode: 'ok', data: entry.data };
  return entry?.state === 'error' ? LEGACY : LOADING;
}

/** Loaded pages would otherwise show the item until the app starts anew. */
export function noteRemovedWorkItem(machineId: string, wobbaId: string, todoId: string): void {
  useWorkItemsStore.getState().changePages(workItemsKey(machineId, wobbaId), (pages) => ({
    ...pages,
    removedTodoIds: new Set([...pages.removedTodoIds, todoId]),
  }));
}
