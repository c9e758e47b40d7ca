/** Asks how large a file on the web is, before a phone downloads it. */
import { createScopedAbort, raceWithSignal } from '@/net/abort';
import { DEFAULT_HTTP_TIMEOUT_MS } from '@/net/publicFetch';
import { type StreamingFetch, streamingFetch } from '@/platform/streamingFetch';
import { MOBILE_DOWNLOAD_MAX_BYTES, mobileDownloadAllowed } from '@/sync/cache/fileCache';

export const NATIVE_HTTP_HEAD_TIMEOUT_MS = DEFAULT_HTTP_TIMEOUT_MS;

const LIMIT_TEXT = `Mobile downloads require a known size of at most ${MOBILE_DOWNLOAD_MAX_BYTES / 1_048_576} MiB`;

export class MobileFileTooLargeError extends Error {
  override name = 'MobileFileTooLargeError';

  constructor(readonly size: number) {
    super(LIMIT_TEXT);
  }
}

/** Rejects when the file is too large for a phone, or when its server doesn't state the size. */
export async function nativeHttpFileSize(
  url: string,
  callerSignal?: AbortSignal,
  timeoutMs = NATIVE_HTTP_HEAD_TIMEOUT_MS,
  fetchImpl: StreamingFetch = streamingFetch,
): Promise<number> {
  const { signal, cleanup } = createScopedAbort(callerSignal, timeoutMs);
  try {
    const { status, headers } = await raceWithSignal(fetchImpl(url, { method: 'HEAD', signal }), signal);
    const length = headers.get('content-length') ?? '';
    const size = status >= 200 && status < 300 && /^\d+$/.test(length) ? Number(length) : Number.NaN;
    if (mobileDownloadAllowed(size)) return size;
    throw Number.isSafeInteger(size) ? new MobileFileTooLargeError(size) : new Error(LIMIT_TEXT);
  } finally {
    cleanup();
  }
}
