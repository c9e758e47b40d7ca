/** Keeps the phone's loopback server running for the streams that need it. */
import { publicFetch } from '@/net/publicFetch';
import {
  addProxyRequestListener,
  isProxySupported,
  type ProxyRequest,
  startProxy,
  stopProxy,
} from '@/platform/fileStreamProxy';
import { AsyncLock } from '@/utils/AsyncLock';

const FIRST_PORT = 17_870;
const PORT_TRIES = 11;
const PROBE_TIMEOUT_MS = 1500;

let port: number | null = null;
let requests: { remove(): void } | null = null;
// Two streams that open at once would otherwise start two servers.
const starts = new AsyncLock();

/**
 * Resolves to the port of a running server, or to null where none can run. Requests go to the listener of the first
 * call.
 */
export function ensureLiveServer(onRequest: (request: ProxyRequest) => void): Promise<number | null> {
  return starts.inLock(async () => {
    if (!isProxySupported()) return null;
    // The system may have ended it while the app was in the background.
    if (port !== null && (await isAlive(port))) return port;
    const isRestart = port !== null;
    // A server may also have outlived a reload of the app's script, and then refuses to start twice.
    await stop();
    port = await bind();
    if (port === null) return null;
    requests ??= addProxyRequestListener(onRequest);
    if (isRestart && !(await isAlive(port))) await stop();
    return port;
  });
}

/** Resets the module to its state at the app's start. The server itself keeps running. */
export function forgetServer(): void {
  requests?.remove();
  requests = null;
  port = null;
}

async function bind(): Promise<number | null> {
  for (let tried = FIRST_PORT; tried < FIRST_PORT + PORT_TRIES; tried++) {
    const started = await startProxy(tried);
    if (started.ok) return started.port;
  }
  return null;
}

async function stop(): Promise<void> {
  port = null;
  // A server that has already died may refuse to stop.
  await stopProxy().catch(() => {});
}

/** Whether the server answers at all, whatever the status. */
async function isAlive(at: number): Promise<boolean> {
  try {
    await publicFetch(`http://127.0.0.1:${at}/__alive`, { method: 'HEAD', timeoutMs: PROBE_TIMEOUT_MS });
    return true;
  } catch {
    return false;
  }
}
