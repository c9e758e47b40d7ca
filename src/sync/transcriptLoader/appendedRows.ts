/** Adds the rows that follow a transcript's resident window. */
import type { SyncMembers } from '../engine/syncMembers';
import { storage } from '../store/storage';
import type { PersistedRow } from '../transcript/records/persistedRows';
import { normalizePersistedSessionMessages } from '../transcript/records/replayPersistedRows';
import type { TranscriptCacheSync } from './transcriptCacheSync';

export type AppendPorts = Pick<SyncMembers, 'upsertSessionMessages' | 'invalidatePendingQueue'> & {
  transcriptCache: Pick<TranscriptCacheSync, 'persistAppended'>;
};

/** @param rows the oldest first */
export function appendTranscriptRows(
  sync: AppendPorts,
  sessionId: string,
  rows: readonly PersistedRow[],
): void {
  if (rows.length === 0) return;
  const messages = normalizePersistedSessionMessages(sessionId, rows, {
    inputOrder: 'oldest-first',
  });
  // Rows may make no message. The cache gets them all the same, so that it doesn't fall behind the
  // ledger.
  if (messages.length > 0) sync.upsertSessionMessages(sessionId, messages);
  sync.transcriptCache.persistAppended(sessionId, rows);
  const submissions = storage.getState().sessionSubmissions.get(sessionId) ?? [];
  // One submission that isn't "forgotten" is enough to have the pending queue read again, as the
  // new rows may bear on it. A call without rows has returned before this and leaves the queue
  // alone.
  if (submissions.some(({ state }) => state !== 'forgotten')) sync.invalidatePendingQueue(sessionId);
}
