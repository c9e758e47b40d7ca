/** Applies the events of single sessions that reach the app over the server's socket. */
import { isJsonObject } from '@/utils/json';
import { frontendLog, isTauri } from '@/utils/tauri';
import { isMachineThisComputer } from '../daemonTransport';
import { storage } from '../store/storage';
import type { Session } from '../store/types';
import { applyTransientSessionRecord } from '../transcript/live/transientRecords';
import { hasLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { parseLocalShellRawRecord } from '../transcript/records/persistedRows';
import {
  activityOf,
  applyAppendedMessage,
  attempt,
  type News,
  numberOr,
  withAgentState,
  withMetadata,
} from './sessionNews';
import type { SyncMembers } from './syncMembers';

type Sync = Pick<
  SyncMembers,
  | 'addActivityUpdate'
  | 'applySessions'
  | 'reloadSessionMessages'
  | 'sessionsSync'
  | 'supportsTranscriptCursor'
  | 'transcriptScopes'
  | 'upsertSessionMessages'
>;

export class SessionEvents {
  constructor(private readonly sync: Sync) {}

  readonly handleMessageAppended = async (payload: unknown): Promise<void> => {
    const event = await this.admit(payload);
    if (!event) return;
    const { sid, message, transient } = event;
    if (transient === true) {
      if (typeof message === 'string') applyTransientSessionRecord(sid, parseLocalShellRawRecord(message));
    } else if (hasLiveSubscriber(sid) && !applyAppendedMessage(this.sync, sid, message)) {
      if (!this.sync.supportsTranscriptCursor(sid)) this.sync.reloadSessionMessages(sid);
    }
  };

  readonly handleSocketStateUpdate = async (payload: unknown): Promise<void> => {
    const event = await this.admit(payload);
    const session = event && this.sessionOrReload(event.sid);
    if (!session) return;
    const updated = attempt(
      () => withAgentState(session, event.agentState, event.expectedVersion),
      () => frontendLog(`📥 update-state parse error for ${event.sid}`, 'warn'),
    );
    if (updated) this.sync.applySessions([updated]);
  };

  readonly handleSocketMetadataUpdate = async (payload: unknown): Promise<void> => {
    const event = await this.admit(payload);
    const session = event && this.sessionOrReload(event.sid);
    if (!session || typeof event.metadata !== 'string') return;
    const updated = attempt(
      () => withMetadata(session, event.metadata, event.expectedVersion),
      () => this.sync.sessionsSync.invalidate(),
    );
    if (updated) this.sync.applySessions([updated]);
  };

  readonly handleSocketSessionAlive = async (payload: unknown): Promise<void> => {
    const event = await this.admit(payload);
    if (!event) return;
    this.sync.addActivityUpdate(activityOf(event.sid, { ...event, active: true, activeAt: event.time }));

    const session = storage.getState().sessions.get(event.sid);
    if (!session) return;
    const contextTokens = numberOr(event.contextTokens, session.contextTokens);
    const compressionThreshold = numberOr(event.compressionThreshold, session.compressionThreshold);
    // Each heartbeat tells both, and hardly ever anything new.
    const isNews =
      contextTokens !== session.contextTokens || compressionThreshold !== session.compressionThreshold;
    if (isNews) this.sync.applySessions([{ ...session, contextTokens, compressionThreshold }]);
  };

  /**
   * Null for what is no event of a session, for what came for another account than the one now signed in, and in the
   * desktop host for this computer's sessions: their daemon tells of them directly.
   */
  private async admit(payload: unknown): Promise<(News & { sid: string }) | null> {
    if (!isJsonObject(payload) || typeof payload.sid !== 'string') return null;
    const { sid } = payload;
    const epoch = this.sync.transcriptScopes.captureEpoch();
    if (await isLocalDesktopSession(sid)) return null;
    return this.sync.transcriptScopes.ownsEpoch(epoch) ? { ...payload, sid } : null;
  }

  /** A session that is not known comes with the next lists. */
  private sessionOrReload(sessionId: string): Session | null {
    const session = storage.getState().sessions.get(sessionId) ?? null;
    if (!session) this.sync.sessionsSync.invalidate();
    return session;
  }
}

async function isLocalDesktopSession(sessionId: string): Promise<boolean> {
  return isTauri() && isMachineThisComputer(storage.getState().sessions.get(sessionId)?.metadata?.machineId);
}
