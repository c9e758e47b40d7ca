import { useActivePoll } from '@/hooks/useActivePoll';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { machineGetRunLogs } from '@/sync/ops/workItems';
import { failureWords } from '@/text/failureWords';
import { extractImageFromLogs } from './extractImage';

const RUN_LOG_LINES = 200;
const RUN_LOG_POLL_MS = 4000;

/** Reads the log of a background run until it contains an image. Reads nothing without a run. */
export function useRunLogImage(machineId: string | undefined, runId: string | null) {
  const key = machineId && runId ? ([machineId, runId] as const) : null;
  const { data, error, loading, reload } = useKeyedLoad(key, async ([machine, run]) => {
    const log = await machineGetRunLogs(machine, run, RUN_LOG_LINES);
    return { log, image: extractImageFromLogs(log) };
  });
  const poll = () => {
    if (!loading) void reload({ force: false });
  };
  useActivePoll(poll, RUN_LOG_POLL_MS, key !== null && !data?.image);
  return { log: data?.log ?? '', image: data?.image ?? null, error: error && failureWords(error) };
}
