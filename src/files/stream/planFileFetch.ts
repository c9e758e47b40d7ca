/** Chooses how the bytes of a session's file reach this device. An unknown size counts as within every limit. */
import { STREAM_WEB_IMAGE_MAX_BYTES } from './fetchImageToBlobUrl';
import { RELAY_OFFICE_MAX_BYTES, RELAY_TEXT_MAX_BYTES } from './relayFile';

export type FilePreviewKind = 'binary' | 'text' | 'html' | 'image' | 'video' | 'audio' | 'pdf' | 'office';

export type FileFetchPlan =
  /** The view loads the file by its address on this device. */
  | { mode: 'local-url' }
  /** Through the machine's operation that reads a file. */
  | { mode: 'inline'; maxBytes?: number }
  /** Only another application can show it. */
  | { mode: 'open-external' }
  /** Through a phone's file cache. */
  | { mode: 'stream' }
  /** A picture through the relay. */
  | { mode: 'stream-web' }
  /** Any other file through the relay, whole. */
  | { mode: 'stream-web-file' }
  | { mode: 'refuse'; reason: 'too-large' | 'old-daemon' | 'unsupported-web' };

export type FileFetchInput = {
  /** The app runs on a phone. */
  native: boolean;
  previewKind: FilePreviewKind;
  /** The session's machine can stream files through the relay. */
  supportsStream: boolean;
  onThisMachine: boolean;
  knownSize?: number;
  /** The view can read the file where it lies. */
  localFileUrl: boolean;
};

/** Largest file that machines without streaming used to send within a message. */
export const INLINE_READ_MAX_BYTES = 6_291_456;
export const LOCAL_RENDER_MAX_BYTES = RELAY_OFFICE_MAX_BYTES;

const TOO_LARGE: FileFetchPlan = { mode: 'refuse', reason: 'too-large' };

export function planFileFetch(input: FileFetchInput): FileFetchPlan {
  const { native, previewKind, supportsStream, onThisMachine, knownSize = 0 } = input;
  const within = (limit: number, plan: FileFetchPlan) => (knownSize <= limit ? plan : TOO_LARGE);

  if (onThisMachine) return planLocalFetch(input);
  if (!supportsStream) return within(INLINE_READ_MAX_BYTES, { mode: 'refuse', reason: 'old-daemon' });
  if (native) return { mode: 'stream' };
  switch (previewKind) {
    case 'image':
      return within(STREAM_WEB_IMAGE_MAX_BYTES, { mode: 'stream-web' });
    case 'video':
    case 'audio':
      return { mode: 'refuse', reason: 'unsupported-web' };
    case 'text':
    case 'html':
    case 'office':
    case 'pdf':
      return within(maxBytesOf(previewKind), { mode: 'stream-web-file' });
    case 'binary':
      return { mode: 'inline' };
  }
}

function planLocalFetch({ previewKind, knownSize = 0, localFileUrl }: FileFetchInput): FileFetchPlan {
  if (localFileUrl && canShowInPlace(previewKind)) return { mode: 'local-url' };
  const maxBytes = maxBytesOf(previewKind);
  return previewKind === 'binary' || knownSize <= maxBytes
    ? { mode: 'inline', maxBytes }
    : { mode: 'open-external' };
}

/** The largest file of a kind that is read whole. */
export function maxBytesOf(kind: FilePreviewKind): number {
  return kind === 'text' || kind === 'html' ? RELAY_TEXT_MAX_BYTES : LOCAL_RENDER_MAX_BYTES;
}

/** Whether a view can load such a file by its address. */
export function canShowInPlace(kind: FilePreviewKind): boolean {
  return kind === 'video' || kind === 'audio' || kind === 'image' || kind === 'pdf';
}

/** What to do when a machine has refused to read the file for its size. */
export function localTooLargeFallback({
  onThisMachine,
  native,
  supportsStream,
}: Pick<FileFetchInput, 'onThisMachine' | 'native' | 'supportsStream'>):
  | 'open-external'
  | 'stream'
  | 'error' {
  if (onThisMachine) return 'open-external';
  return native && supportsStream ? 'stream' : 'error';
}
