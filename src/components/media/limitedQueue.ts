/** Runs a limited number of tasks at the same time, in order. */
import { createAbortError } from '@/net/abort';

export function createLimitedQueue(limit: number) {
  const waiting = new Set<() => void>();
  const running = new Set<() => void>();

  function pump(): void {
    for (const start of waiting) {
      if (running.size >= limit) return;
      waiting.delete(start);
      running.add(start);
      start();
    }
  }

  return {
    /** Aborting frees the task's place at once. A running task isn't stopped, but its result is ignored. */
    schedule<T>(task: () => Promise<T>, signal?: AbortSignal): Promise<T> {
      return new Promise((resolve, reject) => {
        const leave = () => {
          signal?.removeEventListener('abort', abort);
          waiting.delete(start);
          running.delete(start);
          pump();
        };
        const abort = () => {
          reject(createAbortError('aborted'));
          leave();
        };
        const start = () => {
          // Tasks may share a signal, whose listeners run one after the other.
          if (signal?.aborted) abort();
          else Promise.resolve().then(task).finally(leave).then(resolve, reject);
        };
        if (signal?.aborted) return abort();
        signal?.addEventListener('abort', abort);
        waiting.add(start);
        pump();
      });
    },

    stats: () => ({ running: running.size, pending: waiting.size }),
  };
}
