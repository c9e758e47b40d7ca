/**
 * Gives a file of another machine an address on this phone, from which the system's player reads it while it is
 * fetched.
 */
import { secureRandomBytes } from '@/encryption/randomBytes';
import { addProxyRoute, type ProxyRequest } from '@/platform/fileStreamProxy';
import { type FillCacheRequest, mobileDownloadAllowed } from '@/sync/cache/fileCache';
import {
  fileCacheGeneration,
  fileCacheScope,
  onFileCacheScopeInvalidation,
  prepareCacheEntry,
  scopedCacheKey,
} from '@/sync/cache/fileCacheStore';
import { createMediaStream, type MediaStream } from './mediaStream';
import { answerProxyRequest } from './proxyRequest';
import { ensureLiveServer, forgetServer } from './proxyServer';

export type StreamHandle = {
  localUrl: string;
  /** Fetches everything that is missing, and resolves to the address of the cached copy. */
  startFill(): Promise<string>;
  /** Ends the stream, whose address then answers with 404. */
  stop(): void;
};

const ROUTE = '/stream/';

/** By the token in their address. */
const streams = new Map<string, MediaStream>();

onFileCacheScopeInvalidation(() => {
  for (const stream of streams.values()) stream.stop();
  streams.clear();
});

/** Null where nothing can be streamed. */
export async function openStreamedMedia({
  machineId,
  sessionId,
  path,
  stat,
  url,
  onProgress,
}: Omit<FillCacheRequest, 'signal'>): Promise<StreamHandle | null> {
  if (!mobileDownloadAllowed(stat.size)) throw new Error('Mobile downloads are limited to 50 MiB');
  if (!fileCacheScope()) return null;
  const key = scopedCacheKey(machineId, sessionId, path);
  const generation = fileCacheGeneration();
  const port = await ensureLiveServer(handleRequest);
  if (port === null || generation !== fileCacheGeneration()) return null;

  const token = createToken();
  await addProxyRoute(ROUTE + token);
  const { file } = await prepareCacheEntry(key, path, stat, generation);
  const stream = createMediaStream({ key, file, generation, stat, relayUrl: url, onProgress });
  streams.set(token, stream);
  await stream.reportProgress();
  return {
    localUrl: `http://127.0.0.1:${port}${ROUTE}${token}`,
    startFill: stream.startFill,
    stop: () => {
      stream.stop();
      streams.delete(token);
    },
  };
}

/** Resets the module to its state at the app's start. */
export function __resetStreamProxy(): void {
  forgetServer();
  streams.clear();
}

function handleRequest(request: ProxyRequest): void {
  const token = request.path.split('?')[0]?.split('/').at(-1) ?? '';
  void answerProxyRequest(request, streams.get(token));
}

/** The token is the only protection, since every app on the phone can reach the server. */
function createToken(): string {
  const secret = Array.from(secureRandomBytes(16), (byte) => byte.toString(36));
  return secret.join('') + Date.now().toString(36);
}
