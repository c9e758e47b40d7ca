/** Requests without credentials, under one deadline that holds until the response's body has been read. */
import { abortReason, createScopedAbort, raceWithSignal } from './abort';

export const DEFAULT_HTTP_TIMEOUT_MS = 15_000;

export type PublicFetchOptions = RequestInit & {
  /** 15 seconds when absent; null or 0 for no deadline. */
  timeoutMs?: number | null;
};

const BODY_READERS: ReadonlySet<unknown> = new Set(['json', 'text', 'arrayBuffer', 'blob', 'formData']);
const STATUSES_WITHOUT_BODY: ReadonlySet<number> = new Set([204, 205, 304]);

export function publicFetch(url: string | URL, options: PublicFetchOptions = {}): Promise<Response> {
  const { timeoutMs = DEFAULT_HTTP_TIMEOUT_MS, ...request } = options;
  return fetchWithTimeout(url, request, timeoutMs);
}

/** Doesn't look at the status: the body of a refusal is JSON as well. */
export async function publicJson(
  url: string | URL,
  options?: PublicFetchOptions,
): Promise<{ response: Response; data: unknown }> {
  const response = await publicFetch(url, options);
  return { response, data: await response.json() };
}

export async function fetchWithTimeout(
  url: string | URL,
  request: RequestInit,
  timeoutMs: number | null,
): Promise<Response> {
  const { signal: parent, ...rest } = request;
  const { signal, cleanup } = createScopedAbort(parent, timeoutMs);
  try {
    if (signal?.aborted) throw abortReason(signal);
    const response = await raceWithSignal(fetch(url, signal ? { ...rest, signal } : rest), signal);
    return bindResponseLifecycle(response, signal, cleanup);
  } catch (error) {
    cleanup();
    throw error;
  }
}

/**
 * Ties a response's body to the signal. `release` runs once: after the first body read, on the signal's
 * abort, or at once when there is nothing to wait for. `settle` may replace the failure of a body that is lost.
 */
export function bindResponseLifecycle(
  response: Response,
  signal: AbortSignal | null | undefined,
  release: () => void,
  settle: (body: Promise<unknown>) => Promise<unknown> = (body) => body,
): Response {
  if (!signal || STATUSES_WITHOUT_BODY.has(response.status)) {
    release();
    return response;
  }

  let finished = false;
  const finish = () => {
    if (finished) return;
    finished = true;
    signal.removeEventListener('abort', finish);
    release();
  };
  if (signal.aborted) finish();
  else signal.addEventListener('abort', finish, { once: true });

  return new Proxy(response, {
    get(target, property) {
      // The platform's getters and readers refuse to work on anything but the real response.
      const value: unknown = Reflect.get(target, property, target);
      if (typeof value !== 'function') return value;
      if (property === 'clone') return () => bindResponseLifecycle(target.clone(), signal, () => {}, settle);
      const call = (...args: unknown[]): unknown => Reflect.apply(value, target, args);
      if (!BODY_READERS.has(property)) return call;
      return (...args: unknown[]) =>
        settle(raceWithSignal(Promise.resolve(call(...args)), signal)).finally(finish);
    },
  });
}
