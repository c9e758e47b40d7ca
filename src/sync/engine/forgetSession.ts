/** Drops the data of a session that its machine no longer lists. */

import { publishAppEvent } from '../machines/appEvents';
import { storage } from '../store/storage';
import { forgetTransientFrames } from '../transcript/live/transientRecords';
import { featurePorts } from './featurePorts';
import type { SyncMembers } from './syncMembers';

export function forgetSession(
  sync: Pick<SyncMembers, 'encryption' | 'transcriptCursor' | 'transcriptSyncRunner'>,
  sessionId: string,
  options?: { isArchived: boolean },
): void {
  storage.getState().deleteSession(sessionId, options);
  featurePorts.clearGitStatus(sessionId);
  sync.encryption.removeSessionEncryption(sessionId);
  forgetTransientFrames(sessionId);
  sync.transcriptCursor.forget(sessionId);
  sync.transcriptSyncRunner.forget(sessionId);
}

/**
 * For a session that its machine reports as deleted. Others are notified while the store still has it, and with it what the
 * user was writing there.
 */
export function forgetDeletedSession(sync: Parameters<typeof forgetSession>[0], sessionId: string): void {
  publishAppEvent('norvo:session-deleted', { sessionId });
  forgetSession(sync, sessionId);
}
