/** Writes all requests and their outcomes to the debug log: HTTP requests and calls to machines. */
import { addTransportObserver } from '@/sync/socket/clientFlightRecorder';
import { scrubClientString } from '@/sync/socket/scrub';
import { log } from '@/utils/debugLog';
import { errorText } from '@/utils/errorText';

/** Returns the function that stops it. */
export function logRequests(): () => void {
  const stopCalls = addTransportObserver(({ method, ok, errorCode, durationMs, reqBytes, respBytes }) =>
    write(`${method} → ${ok ? 'ok' : (errorCode ?? 'failed')}`, durationMs, `${reqBytes} B, ${respBytes} B`),
  );

  const { fetch } = globalThis;
  const loggedFetch: typeof fetch = async (input, options) => {
    const startedAt = Date.now();
    const { url, method } = input instanceof Request ? input : { url: String(input), method: 'GET' };
    // The query may contain a token.
    const request = `${options?.method ?? method} ${url.split(/[?#]/)[0]}`;
    try {
      const response = await fetch(input, options);
      write(`${request} → ${response.status}`, Date.now() - startedAt);
      return response;
    } catch (error) {
      write(`${request} → ${errorText(error)}`, Date.now() - startedAt);
      throw error;
    }
  };
  globalThis.fetch = loggedFetch;
  return () => {
    stopCalls();
    if (globalThis.fetch === loggedFetch) globalThis.fetch = fetch;
  };
}

function write(outcome: string, durationMs: number, size?: string): void {
  const details = [`${Math.round(durationMs)} ms`, size].filter(Boolean).join(', ');
  // This can't use `frontendLog`, which sends a request to the desktop host that would be logged in turn.
  log.log(`🌐 ${scrubClientString(outcome)} (${details})`);
}
