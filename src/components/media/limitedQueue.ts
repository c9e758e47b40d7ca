/** Runs only a few tasks at once, in the order of their coming. */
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
    /** An abort gives the task's place to the next at once. A task that runs already is not stopped, only ignored. */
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
          // Tasks may share a signal, and hear of its abort one after the other.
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
