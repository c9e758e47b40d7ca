/** The background work of a machine or of one conversation, as it goes on. */
import { useEffect, useState } from 'react';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import { type BackgroundWorkItem, machineListWorkItems } from '@/sync/ops/workItems';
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
): { workItems: readonly BackgroundWorkItem[]; loading: boolean; refresh: () => Promise<void> } {
  const [reuse] = useState(createReuse);
  const { data, loading, reload } = useKeyedLoad(
    machineId ? [machineId, sessionId, includeFinished] : null,
    async () =>
      reuse(await machineListWorkItems(machineId, { sessionId }, { inFlightOnly: !includeFinished })),
  );

  useEffect(() => {
    if (!machineId) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const endNotices = onBackgroundWorkNotice((notice) => {
      if (sessionId && notice.sessionId !== sessionId) return;
      clearTimeout(timer);
      timer = setTimeout(() => void reload(), BACKGROUND_WORK_UPDATE_DEBOUNCE_MS);
    });
    return () => {
      clearTimeout(timer);
      endNotices();
    };
  }, [machineId, sessionId, reload]);

  useEffect(() => {
    // Not by its screen: the dialog with the list lies over all screens.
    if (machineId && sessionId && pollMs > 0) return visibleInterval(() => void reload(), pollMs);
  }, [machineId, sessionId, pollMs, reload]);

  return { workItems: data ?? NONE, loading, refresh: reload };
}

/** Keeps the list while it says the same, so that a poll renders nothing. */
function createReuse() {
  let held = NONE;
  return (next: readonly BackgroundWorkItem[]) => {
    if (!plainDataEqual(held, next)) held = next;
    return held;
  };
}
