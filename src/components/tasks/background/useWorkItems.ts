/** The current background work of a machine or of one conversation. */
import { useEffect, useState } from 'react';
import { type KeyedLoad, useKeyedLoad } from '@/loading/useKeyedLoad';
import { useLatest } from '@/loading/useLatest';
import { type BackgroundWorkItem, machineListWorkItems } from '@/sync/ops/workItems';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { visibleInterval } from '@/utils/visibleInterval';
import { onBackgroundWorkNotice } from './backgroundWorkNotices';

export const BACKGROUND_WORK_POLL_MS = 10_000;
export const BACKGROUND_WORK_UPDATE_DEBOUNCE_MS = 750;

const NONE: readonly BackgroundWorkItem[] = [];

export type WorkItemsOptions = {
  /** With 0, the list is loaded only after notices. Only the work of a single conversation is polled. */
  pollMs?: number;
  includeFinished?: boolean;
};

export function useWorkItems(
  machineId: string | undefined,
  sessionId?: string,
  { pollMs = BACKGROUND_WORK_POLL_MS, includeFinished = false }: WorkItemsOptions = {},
): Pick<KeyedLoad<unknown>, 'loading' | 'loadedOnce' | 'error'> & {
  workItems: readonly BackgroundWorkItem[];
  refresh: () => Promise<void>;
} {
  const [reuse] = useState(createReuse);
  const { data, loading, loadedOnce, error, reload } = useKeyedLoad(
    machineId ? [machineId, sessionId, includeFinished] : null,
    async ([id]) => reuse(await machineListWorkItems(id, { sessionId }, { inFlightOnly: !includeFinished })),
  );

  // A reload replaces the running load, so on a slow machine none would ever finish.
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
    // This doesn't depend on the screen being in front, since the dialog with the list lies over all screens.
    if (!machineId || !sessionId || pollMs <= 0) return;
    return visibleInterval(() => {
      if (!isLoading.current) void reload();
    }, pollMs);
  }, [machineId, sessionId, pollMs, reload, isLoading]);

  return { workItems: data ?? NONE, loading, loadedOnce, error, refresh: reload };
}

/** Returns the previous list if its content is the same, so that a poll renders nothing. */
function createReuse() {
  let current = NONE;
  return (next: readonly BackgroundWorkItem[]) => {
    if (!plainDataEqual(current, next)) current = next;
    return current;
  };
}
