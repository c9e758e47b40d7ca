/** The background work of a machine or of one conversation, as it goes on. */
import { useEffect, useState } from 'react';
import { type KeyedLoad, useKeyedLoad } from '@/loading/useKeyedLoad';
import { useLatest } from '@/loading/useLatest';
import { type BackgroundWorkItem, machineListWorkItemsStrict } from '@/sync/ops/workItems';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { visibleInterval } from '@/utils/visibleInterval';
import { onBackgroundWorkNotice } from './backgroundWorkNotices';

export const BACKGROUND_WORK_POLL_MS = 10_000;
export const BACKGROUND_WORK_UPDATE_DEBOUNCE_MS = 750;

const NONE: readonly BackgroundWorkItem[] = [];

export type WorkItemsOptions = {
  /** 0 for a view that is content with notices. Only the work of one conversation is polled. */
  pollMs?: number;
  includeFinished?: boolean;
};

export function useWorkItems(
  machineId: string,
  sessionId?: string,
  { pollMs = BACKGROUND_WORK_POLL_MS, includeFinished = false }: WorkItemsOptions = {},
): Pick<KeyedLoad<unknown>, 'loading' | 'loadedOnce' | 'error'> & {
  workItems: readonly BackgroundWorkItem[];
  refresh: () => Promise<void>;
} {
  const [reuse] = useState(createReuse);
  const { data, loading, loadedOnce, error, reload } = useKeyedLoad(
    machineId ? [machineId, sessionId, includeFinished] : null,
    async () =>
      reuse(await machineListWorkItemsStrict(machineId, { sessionId }, { inFlightOnly: !includeFinished })),
  );

  // A reload replaces the load that is under way: on a slow machine none would ever end.
  const isLoading = useLatest(loading);
  useEffect(() => {
    if (!machineId) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const readSoon = () => {
      timer = setTimeout(
        () => (isLoading.current ? readSoon() : void reload()),
        BACKGROUND_WORK_UPDATE_DEBOUNCE_MS,
      );
    };
    const endNotices = onBackgroundWorkNotice((notice) => {
      if (sessionId && notice.sessionId !== sessionId) return;
      clearTimeout(timer);
      readSoon();
    });
    return () => {
      clearTimeout(timer);
      endNotices();
    };
  }, [machineId, sessionId, reload, isLoading]);

  useEffect(() => {
    // Not by its screen: the dialog with the list lies over all screens.
    if (!machineId || !sessionId || pollMs <= 0) return;
    return visibleInterval(() => {
      if (!isLoading.current) void reload();
    }, pollMs);
  }, [machineId, sessionId, pollMs, reload, isLoading]);

  return { workItems: data ?? NONE, loading, loadedOnce, error, refresh: reload };
}

/** Keeps the list while it says the same, so that a poll renders nothing. */
function createReuse() {
  let held = NONE;
  return (next: readonly BackgroundWorkItem[]) => {
    if (!plainDataEqual(held, next)) held = next;
    return held;
  };
}
