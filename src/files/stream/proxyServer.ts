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
// Of two streams that open at once, the second would start a second server.
const starts = new AsyncLock();

/** The port of a server that answers; null where there can be none. The requests for its routes go to the listener of the first call. */
export function ensureLiveServer(onRequest: (request: ProxyRequest) => void): Promise<number | null> {
  return starts.inLock(async () => {
    if (!isProxySupported()) return null;
    // The system may have ended it while the app was in the background.
    if (port !== null && (await isAlive(port))) return port;
    const isRestart = port !== null;
    // Also one that outlived a reload of the app's script: it may refuse to start twice.
    await stop();
    port = await bind();
    if (port === null) return null;
    requests ??= addProxyRequestListener(onRequest);
    if (isRestart && !(await isAlive(port))) await stop();
    return port;
  });
}

/** As at the app's start. The server itself runs on. */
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
  // One that is dead already may refuse.
  await stopProxy().catch(() => {});
}

/** Any answer will do. */
async function isAlive(at: number): Promise<boolean> {
  try {
    await publicFetch(`http://127.0.0.1:${at}/__alive`, { method: 'HEAD', timeoutMs: PROBE_TIMEOUT_MS });
    return true;
  } catch {
    return false;
  }
}
