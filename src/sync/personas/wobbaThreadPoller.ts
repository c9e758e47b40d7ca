/** Keeps a persona's threads up to date while some view shows them. All views of one persona share one poller. */
import { createHeldRuns } from '@/utils/heldRuns';
import { visibleInterval } from '@/utils/visibleInterval';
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
  let isRunning = false;
  let isDueAgain = false;
  let startedAt = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  async function fetchNow(): Promise<void> {
    isDueAgain = isRunning;
    if (isRunning) return;
    isRunning = true;
    startedAt = Date.now();
    // The list stays as it is until the next step tries again.
    await refreshWobbaThreads(machineId, wobbaId).catch(() => {});
    isRunning = false;
    if (isDueAgain) fetchSoon();
  }

  function fetchSoon(): void {
    timer ??= setTimeout(
      () => {
        timer = undefined;
        void fetchNow();
      },
      Math.max(WOBBA_THREADS_EVENT_DEBOUNCE_MS, startedAt + WOBBA_THREADS_MIN_INTERVAL_MS - Date.now()),
    );
  }

  const stopWatching = storage.subscribe(({ sessions }, before) => {
    // Most writes are streamed text, which leaves the sessions alone.
    if (sessions !== before.sessions && mayChangeThreads(before.sessions, sessions)) fetchSoon();
  });
  const stopInterval = visibleInterval(() => void fetchNow(), WOBBA_THREADS_POLL_MS);
  void fetchNow();

  return () => {
    isDueAgain = false;
    stopWatching();
    stopInterval();
    clearTimeout(timer);
  };
}
