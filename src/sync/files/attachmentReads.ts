/**
 * Reads the attachments of messages in the way that suits them: from the daemon beside the app, inline for small
 * thumbnails, else through the relay into the file cache. Each read has a time limit, and only a few thumbnails are
 * read at once.
 */
import { createScopedAbort, raceWithSignal } from '@/net/abort';
import { t } from '@/text';
import { errorText } from '@/utils/errorText';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { createListeners } from '@/utils/listeners';
import { fileCacheGeneration, fileCacheScope } from '../cache/fileCacheStore';
import { resolveSessionTransport } from '../daemonTransport';
import { sessionReadAttachment } from '../ops/sessionFiles';
import {
  ABORTED_READ,
  ATTACHMENT_ABORTED_ERROR,
  type AttachmentReadResult,
  type AttachmentVariant,
} from './attachmentResult';
import { ensureAttachmentCached } from './relayAttachmentCache';

export { ATTACHMENT_ABORTED_ERROR, type AttachmentReadResult, type AttachmentVariant };

export const MAX_CONCURRENT_THUMBNAILS = 4;
export const THUMBNAIL_TIMEOUT_MS = 20_000;
export const FULL_ATTACHMENT_TIMEOUT_MS = 45_000;
export const INLINE_THUMBNAIL_MAX_BYTES = 262_144;
export const ATTACHMENT_TIMEOUT_CODE = 'timeout';

type Attempt = (signal: AbortSignal | undefined) => Promise<AttachmentReadResult>;

/** Only reads that nobody can abort are shared. */
const inFlight = new InflightDedupe<AttachmentReadResult>();
const waitingThumbnails: (() => void)[] = [];
let runningThumbnails = 0;
const recoveryListeners = createListeners('attachment transport');

/** Never fails: what went wrong is in the result. */
export function readAttachmentCoalesced(
  sessionId: string,
  messageId: string,
  objectId: string,
  variant: AttachmentVariant,
  signal?: AbortSignal,
): Promise<AttachmentReadResult> {
  const key = [fileCacheGeneration(), sessionId, messageId, objectId, variant].join('\0');
  const read = () => {
    const attempt = attemptToRead(sessionId, messageId, objectId, variant);
    return variant === 'thumb'
      ? inThumbnailQueue(() => bounded(attempt, THUMBNAIL_TIMEOUT_MS, signal))
      : bounded(attempt, FULL_ATTACHMENT_TIMEOUT_MS, signal);
  };
  return signal ? read() : inFlight.run(key, read);
}

/** Worth another try once the connection is back. */
export function isRetriableAttachmentFailure({ code }: AttachmentReadResult): boolean {
  return code === ATTACHMENT_TIMEOUT_CODE;
}

export function onAttachmentTransportRecovered(listener: () => void): () => void {
  return recoveryListeners.subscribe(listener);
}

export function notifyAttachmentTransportRecovered(): void {
  recoveryListeners.emit();
}

function attemptToRead(
  sessionId: string,
  messageId: string,
  objectId: string,
  variant: AttachmentVariant,
): Attempt {
  const startedIn = fileCacheGeneration();
  const isSignedIn = fileCacheScope() !== null;
  const read = (maxBytes?: number) =>
    sessionReadAttachment(sessionId, messageId, objectId, variant, maxBytes);

  return async (signal) => {
    const isStopped = () => signal?.aborted || fileCacheGeneration() !== startedIn;
    if (isStopped()) return ABORTED_READ;
    if (!isSignedIn) return read();

    const route = await resolveSessionTransport(sessionId, 'bytes');
    if (isStopped()) return ABORTED_READ;
    const isLocal = route.kind === 'local-ipc';
    if (isLocal || variant === 'thumb') {
      const answer = await read(isLocal ? undefined : INLINE_THUMBNAIL_MAX_BYTES);
      if (isStopped()) return ABORTED_READ;
      if (answer.success && answer.content) return answer;
      if (isLocal) {
        return { success: false, code: answer.code, error: answer.error || 'attachment unavailable' };
      }
    }
    return ensureAttachmentCached(sessionId, messageId, objectId, variant, signal, { route });
  };
}

async function bounded(
  attempt: Attempt,
  limitMs: number,
  callerSignal: AbortSignal | undefined,
): Promise<AttachmentReadResult> {
  if (callerSignal?.aborted) return ABORTED_READ;
  const { signal, cleanup } = createScopedAbort(callerSignal, limitMs);
  try {
    return await raceWithSignal(attempt(signal), signal);
  } catch (error) {
    if (callerSignal?.aborted) return ABORTED_READ;
    return signal?.aborted
      ? { success: false, code: ATTACHMENT_TIMEOUT_CODE, error: t('i18nOther.imageTimeout') }
      : { success: false, error: errorText(error) };
  } finally {
    cleanup();
  }
}

/** First come, first served; a read's time begins with its turn. */
async function inThumbnailQueue<T>(read: () => Promise<T>): Promise<T> {
  if (runningThumbnails < MAX_CONCURRENT_THUMBNAILS) runningThumbnails += 1;
  else await new Promise<void>((resolve) => waitingThumbnails.push(resolve));
  try {
    return await read();
  } finally {
    // The place goes to the next in the queue.
    const next = waitingThumbnails.shift();
    if (next) next();
    else runningThumbnails -= 1;
  }
}
