import { useEffect, useRef } from 'react';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';

/** Fetches what a list leaves out once more when the list tells that one of its tasks has changed or run. */
export function useReloadOnChange(tasks: readonly ScheduledTask[], reload: () => Promise<void>): void {
  const version = tasks.map(({ updated_at, state }) => `${updated_at} ${state.total_runs}`).join();
  const fetched = useRef(version);
  useEffect(() => {
    if (fetched.current === version) return;
    fetched.current = version;
    void reload();
  }, [version, reload]);
}
