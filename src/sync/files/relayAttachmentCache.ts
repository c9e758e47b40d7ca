/** Downloads attachments of messages from their machine, through the relay, into the file cache. */
import { failureText } from '@/utils/errorText';
import { fillCache } from '../cache/fileCache';
import {
  FileAbortedError,
  fileCacheGeneration,
  fileCacheScope,
  onFileCacheScopeInvalidation,
} from '../cache/fileCacheStore';
import { machineIdForSession } from '../ops/envelope';
import { ABORTED_READ, type AttachmentReadResult, type AttachmentVariant } from './attachmentResult';
import { openSessionAttachmentRelay, type RelayRouteNote } from './fileRelay';

/**
 * 5 × 1024 × 1024. It is compared with the size that the machine announces, before any byte is
 * downloaded.
 */
export const RELAY_ATTACHMENT_MAX_BYTES = 5_242_880;

/** The downloads under way, which a change of account aborts. */
const downloads = new Set<AbortController>();

// Registered once, when the module loads.
onFileCacheScopeInvalidation(() => {
  for (const download of downloads) download.abort();
  downloads.clear();
});

/** Never fails: what went wrong is in the result. */
export async function ensureAttachmentCached(
  sessionId: string,
  messageId: string,
  objectId: string,
  variant: AttachmentVariant,
  signal: AbortSignal | undefined,
  note: RelayRouteNote,
): Promise<AttachmentReadResult> {
  if (!fileCacheScope()) return { success: false, error: 'not signed in' };
  const startedIn = fileCacheGeneration();
  // The caller's signal and a change of account both end in this one controller, so the download
  // has a single signal to obey.
  const download = new AbortController();
  const abort = () => download.abort();
  const isCurrent = () => !download.signal.aborted && fileCacheGeneration() === startedIn;
  downloads.add(download);
  signal?.addEventListener('abort', abort, { once: true });
  // A signal that was aborted earlier fires no event, so its state is checked once more by hand.
  if (signal?.aborted) abort();
  try {
    if (!isCurrent()) return ABORTED_READ;
    const stream = await openSessionAttachmentRelay(sessionId, messageId, objectId, variant, note);
    // The account or the view may have gone while the machine was answering.
    if (!isCurrent()) return ABORTED_READ;
    const { success, url, size = 0, mime, error } = stream;
    // A missing size counts as 0 and is refused, as are fractions and NaN.
    const isSizeAllowed = Number.isSafeInteger(size) && size > 0 && size <= RELAY_ATTACHMENT_MAX_BYTES;
    if (!success || !url || !isSizeAllowed) {
      return { success: false, error: error || 'attachment stream unavailable' };
    }
    const request = {
      machineId: machineIdForSession(sessionId),
      sessionId,
      path: `attachment/${encodeURIComponent(messageId)}/${encodeURIComponent(objectId)}/${variant}`,
      // An attachment never changes.
      stat: { size, mtimeMs: 0, mime: mime ?? 'application/octet-stream' },
      url,
      signal: download.signal,
    };
    // The retry happens once; if it fails too, the outer catch turns the failure into a result.
    const uri = await fillCache(request).catch((failure: unknown) => {
      // The download was another view's and has ended with it: this one goes on by itself.
      if (isCurrent() && failure instanceof FileAbortedError) return fillCache(request);
      throw failure;
    });
    return isCurrent() ? { success: true, uri, mimeType: mime, size } : ABORTED_READ;
  } catch (error) {
    return { success: false, error: failureText(error, 'attachment fetch failed') };
  } finally {
    // Without this, finished downloads would pile up in the set and listeners on a long-lived
    // signal.
    downloads.delete(download);
    signal?.removeEventListener('abort', abort);
  }
}
