/** Keeps a persona's threads up to date while some view shows them. All views of one persona share one poller. */
import { createHeldRuns } from '@/utils/heldRuns';
import { startMachinePoll } from '../machines/machinePoll';
import { storage } from '../store/storage';
import { mayChangeThreads } from './wobbaRecords';
import { refreshWobbaThreads } from './wobbaRefresh';

export const WOBBA_THREADS_POLL_MS = 60_000;
export const WOBBA_THREADS_EVENT_DEBOUNCE_MS = 800;
export const WOBBA_THREADS_MIN_INTERVAL_MS = 3_000;

const holdPoller = createHeldRuns((key) => {
  const [machineId = '', wobbaId = ''] = key.split('\0');
  return startPolling(machineId, wobbaId);
});

/** Gives the function that leaves. */
export function subscribeWobbaThreads(machineId: string, wobbaId: string): () => void {
  return holdPoller(`${machineId}\0${wobbaId}`);
}

function startPolling(machineId: string, wobbaId: string): () => void {
  const watch = (readSoon: () => void) =>
    storage.subscribe(({ sessions }, before) => {
      // Most writes are streamed text, which leaves the sessions alone.
      if (sessions !== before.sessions && mayChangeThreads(before.sessions, sessions)) readSoon();
    });
  return startMachinePoll(machineId, () => refreshWobbaThreads(machineId, wobbaId), {
    everyMs: WOBBA_THREADS_POLL_MS,
    settleMs: WOBBA_THREADS_EVENT_DEBOUNCE_MS,
    spacingMs: WOBBA_THREADS_MIN_INTERVAL_MS,
    watch,
  }).stop;
}
