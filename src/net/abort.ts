/** Aborts and deadlines for anything that waits: requests, body reads, calls to a machine. */

/** `signal` is absent when nothing could ever abort it. `cleanup` may be called more than once. */
export type ScopedAbort = { signal?: AbortSignal; cleanup: () => void };

/** A longer timer overflows and fires at once. */
const TIMER_MAX_MS = 2 ** 31 - 1;

/** React Native's abort controller drops the reason it is given, so it is kept beside the signal. */
const reasons = new WeakMap<AbortSignal, Error>();

export function createAbortError(message = 'Request timed out'): Error {
  if (typeof DOMException === 'function') return new DOMException(message, 'AbortError');
  const error = new Error(message);
  error.name = 'AbortError';
  return error;
}

/** The error with which a wait on this aborted signal fails. */
export function abortReason(signal: AbortSignal): Error {
  const reason: unknown = reasons.get(signal) ?? signal.reason;
  return reason instanceof Error ? reason : createAbortError();
}

/** A signal that follows the parent's and also aborts when the deadline passes. */
export function createScopedAbort(parent?: AbortSignal | null, timeoutMs?: number | null): ScopedAbort {
  const deadlineMs = isDeadline(timeoutMs) ? timeoutMs : null;
  if (!parent && deadlineMs === null) return { cleanup: () => {} };

  const controller = new AbortController();
  const { signal } = controller;
  const abort = (reason: Error) => {
    reasons.set(signal, reason);
    controller.abort(reason);
  };
  const followParent = () => {
    if (parent) abort(hasReason(parent) ? abortReason(parent) : createAbortError('Request aborted'));
  };

  if (parent?.aborted) followParent();
  else parent?.addEventListener('abort', followParent, { once: true });

  const timer =
    deadlineMs === null || signal.aborted
      ? undefined
      : setTimeout(() => abort(createAbortError(`Request timed out after ${deadlineMs}ms`)), deadlineMs);

  return {
    signal,
    cleanup: () => {
      clearTimeout(timer);
      parent?.removeEventListener('abort', followParent);
    },
  };
}

/** Settles like `pending`, or fails as soon as the signal aborts. The operation itself runs on. */
export function raceWithSignal<T>(pending: Promise<T>, signal?: AbortSignal | null): Promise<T> {
  if (!signal) return pending;
  return new Promise<T>((resolve, reject) => {
    const onAbort = () => reject(abortReason(signal));
    // Listened to even when the race is lost already: a late failure must not count as unhandled.
    pending.then(resolve, reject).finally(() => signal.removeEventListener('abort', onAbort));
    if (signal.aborted) onAbort();
    else signal.addEventListener('abort', onAbort, { once: true });
  });
}

/** Settles like the operation, or fails when the deadline passes first. The operation itself runs on. */
export function withDeadline<T>(
  operation: Promise<T> | (() => Promise<T>),
  timeoutMs: number,
  label = 'Operation',
  onTimeout?: () => void,
): Promise<T> {
  const pending = typeof operation === 'function' ? operation() : operation;
  if (!isDeadline(timeoutMs)) return pending;
  return new Promise<T>((resolve, reject) => {
    const timer = setTimeout(() => {
      reject(createAbortError(`${label} timed out after ${timeoutMs}ms`));
      try {
        onTimeout?.();
      } catch {
        // The caller learns of the missed deadline either way.
      }
    }, timeoutMs);
    pending.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

function isDeadline(timeoutMs: number | null | undefined): timeoutMs is number {
  return typeof timeoutMs === 'number' && timeoutMs > 0 && timeoutMs <= TIMER_MAX_MS;
}

function hasReason(signal: AbortSignal): boolean {
  return reasons.has(signal) || (signal.reason !== undefined && signal.reason !== null);
}
