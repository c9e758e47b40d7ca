/** Drops everything that the app holds of a session that its machine no longer has. */

import { publishAppEvent } from '../machines/appEvents';
import { projectManager } from '../projects/projectManager';
import { storage } from '../store/storage';
import { forgetTransientFrames } from '../transcript/live/transientRecords';
import { featurePorts } from './featurePorts';
import type { SyncMembers } from './syncMembers';

export function forgetSession(
  sync: Pick<SyncMembers, 'encryption' | 'transcriptCursor' | 'transcriptSyncRunner'>,
  sessionId: string,
): void {
  storage.getState().deleteSession(sessionId);
  projectManager.removeSession(sessionId);
  featurePorts.clearGitStatus(sessionId);
  sync.encryption.removeSessionEncryption(sessionId);
  forgetTransientFrames(sessionId);
  sync.transcriptCursor.forget(sessionId);
  sync.transcriptSyncRunner.forget(sessionId);
}

/** Its machine tells that the session was deleted. Lists may hold it that are not in the store, such as the archive. */
export function forgetDeletedSession(sync: Parameters<typeof forgetSession>[0], sessionId: string): void {
  forgetSession(sync, sessionId);
  publishAppEvent('norvo:session-deleted', { sessionId });
}
