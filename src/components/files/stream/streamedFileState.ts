/** What a phone knows about a file that it loads from another machine, and the words for it. */

import type { FilePreviewKind } from '@/files/stream/planFileFetch';
import { MOBILE_DOWNLOAD_MAX_BYTES } from '@/sync/cache/fileCache';
import type { FileStat } from '@/sync/cache/fileCacheIndex';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';
import type { SessionFileContent } from '../session/loadSessionFile';

export type StreamedFileState = {
  /** True until there is anything to show. */
  preparing: boolean;
  /** The size and time that the machine reports, or reported when the copy was made. */
  stat: FileStat | null;
  /** Where the view reads the file: from a complete copy, or from a proxy that fetches what a player requests. */
  source: { kind: 'cache' | 'proxy'; uri: string } | null;
  /** The machine has confirmed that the copy is up to date. */
  verified: boolean;
  progress: { bytesCached: number; size: number } | null;
  content: SessionFileContent | null;
  /** The file is too large for a preview of its type, though perhaps not for a download. */
  tooLarge: boolean;
  failure: Error | null;
  playerFailed: boolean;
  downloading: boolean;
};

export const UNKNOWN_FILE: StreamedFileState = {
  preparing: true,
  stat: null,
  source: null,
  verified: false,
  progress: null,
  content: null,
  tooLarge: false,
  failure: null,
  playerFailed: false,
  downloading: false,
};

const MIB = 1_048_576;

export const MOBILE_LIMIT_MB = Math.round(MOBILE_DOWNLOAD_MAX_BYTES / MIB);

export function isPlayed(kind: FilePreviewKind): kind is 'video' | 'audio' {
  return kind === 'video' || kind === 'audio';
}

export function percentCached({ progress }: StreamedFileState): number {
  return progress && progress.size > 0 ? Math.floor((100 * progress.bytesCached) / progress.size) : 0;
}

export function isIncomplete({ progress }: StreamedFileState): boolean {
  return progress !== null && progress.bytesCached < progress.size;
}

export function isWholeCopy(state: StreamedFileState): boolean {
  return state.source?.kind === 'cache' && !isIncomplete(state);
}

export function streamedStatusText(state: StreamedFileState, kind: FilePreviewKind): string {
  if (!isWholeCopy(state)) {
    if (isIncomplete(state)) return t('files.streamDownloading', { percent: percentCached(state) });
    return state.stat ? `${formatNumber(state.stat.size / MIB, 1)} MB` : '';
  }
  if (!state.verified) return t('files.streamCachedUnverified');
  return isPlayed(kind) ? t('files.streamCached') : t('files.streamCacheLoaded');
}
