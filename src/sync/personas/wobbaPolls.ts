/** Keeps the personas and their threads up to date while some view shows them. All views of the same share one poll. */
import { createSharedRuns } from '@/utils/sharedRuns';
import { subscribeAppEvent } from '../machines/appEvents';
import { startMachinePoll } from '../machines/machinePoll';
import { storage } from '../store/storage';
import { mayChangeThreads } from './wobbaRecords';
import { refreshWobbas, refreshWobbaThreads } from './wobbaRefresh';

const WOBBA_LIST_POLL_MS = 300_000;
export const WOBBA_THREADS_POLL_MS = 60_000;
export const WOBBA_THREADS_EVENT_DEBOUNCE_MS = 800;
export const WOBBA_THREADS_MIN_INTERVAL_MS = 3_000;

/** Returns the function that unsubscribes, like `subscribeWobbaThreads`. */
export const subscribeWobbas: (machineId: string) => () => void = createSharedRuns(
  (machineId) =>
    startMachinePoll(machineId, () => refreshWobbas(machineId, { fresh: true }), {
      everyMs: WOBBA_LIST_POLL_MS,
      watch: (readSoon) => subscribeAppEvent('norvo:wobba-updated', readSoon),
    }).stop,
);

const holdThreads = createSharedRuns((key) => {
  const [machineId = '', wobbaId = ''] = key.split('\0');
  return pollThreads(machineId, wobbaId);
});

export function subscribeWobbaThreads(machineId: string, wobbaId: string): () => void {
  return holdThreads(`${machineId}\0${wobbaId}`);
}

function pollThreads(machineId: string, wobbaId: string): () => void {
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
