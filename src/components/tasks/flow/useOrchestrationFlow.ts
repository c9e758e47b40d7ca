import { useActivePoll } from '@/hooks/useActivePoll';
import { allOf, useKeyedLoad } from '@/loading/useKeyedLoad';
import { machineGetOrchestrationFlow } from '@/sync/ops/workItems';
import { isFlowActive, type OrchestrationFlow, parseOrchestrationFlow } from '@/sync/tasks/orchestrationFlow';

const ACTIVE_POLL_MS = 5_000;
const IDLE_POLL_MS = 30_000;

/** Loads the flow of a profile on a machine. If a reload fails, the previous flow stays. */
export function useOrchestrationFlow({
  machineId,
  profileId,
  pollingInterval = ACTIVE_POLL_MS,
}: {
  machineId: string | null | undefined;
  profileId: string | null | undefined;
  /** Used while a step is running or waiting. */
  pollingInterval?: number;
}): { flow: OrchestrationFlow | null; loading: boolean; refresh: () => Promise<void> } {
  const key = allOf(machineId, profileId);
  const { data, loading, reload } = useKeyedLoad(key, async ([machine, profile]) =>
    parseOrchestrationFlow(await machineGetOrchestrationFlow(machine, profile)),
  );
  const flow = data ?? null;
  const poll = () => {
    if (!loading) void reload();
  };
  useActivePoll(poll, isFlowActive(flow) ? pollingInterval : IDLE_POLL_MS, key !== null);
  return { flow, loading, refresh: reload };
}
