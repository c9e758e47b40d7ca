/** What views read of a persona's work items. */
import { useEffect, useMemo } from 'react';
import {
  type DaemonCapabilityStatus,
  useDaemonCapabilityStatus,
  useDaemonSupports,
} from '../store/machineHooks';
import { EMPTY_PAGES, pageViews, type WorkItemPageViews } from './workItemPages';
import { WORK_ITEMS_CAPABILITY, WORK_ITEMS_PAGING_CAPABILITY } from './workItemRecords';
import { useWorkItemsStore, type WorkItemsView, workItemsKey, workItemsView } from './workItemsStore';
import { watchWorkItems } from './workItemsWatcher';

type Id = string | null | undefined;

export function useWorkItemsCapability(machineId: Id): DaemonCapabilityStatus {
  return useDaemonCapabilityStatus(machineId, WORK_ITEMS_CAPABILITY);
}

/** Keeps them fresh while both ids are given and the machine keeps work items. */
export function useWobbaWorkItems(machineId: Id, wobbaId: Id): WorkItemsView {
  const status = useWorkItemsCapability(machineId);
  const paging = useDaemonSupports(machineId, WORK_ITEMS_PAGING_CAPABILITY);
  useEffect(() => {
    if (status === 'supported' && machineId && wobbaId) return watchWorkItems(machineId, wobbaId, paging);
  }, [status, machineId, wobbaId, paging]);
  const entry = useWorkItemsStore(({ entries }) => entries.get(keyOf(machineId, wobbaId)));
  return workItemsView(status, entry);
}

/** The pages beyond the head; null before there is a head. */
export function useWobbaWorkItemPages(machineId: Id, wobbaId: Id): WorkItemPageViews | null {
  const key = keyOf(machineId, wobbaId);
  const head = useWorkItemsStore(({ entries }) => entries.get(key)?.data ?? null);
  const pages = useWorkItemsStore((state) => state.pages.get(key) ?? EMPTY_PAGES);
  // The rows go into lists that are built anew only when they change.
  return useMemo(() => head && pageViews(head, pages), [head, pages]);
}

function keyOf(machineId: Id, wobbaId: Id): string {
  return machineId && wobbaId ? workItemsKey(machineId, wobbaId) : '';
}
