/** Applies the events of single sessions that reach the app over the server's socket. */
import { isJsonObject } from '@/utils/json';
import { frontendLog, isTauri } from '@/utils/tauri';
import { isMachineThisComputer } from '../daemonTransport';
import { storage } from '../store/storage';
import type { Session } from '../store/types';
import { applyTransientSessionRecord } from '../transcript/live/transientRecords';
import { hasLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { parseLocalShellRawRecord } from '../transcript/records/persistedRows';
import { supportsTranscriptCursor } from '../transcriptLoader/openRoute';
import {
  activityOf,
  applyAppendedMessage,
  attempt,
  type EventPayload,
  numberOr,
  withAgentState,
  withMetadata,
} from './sessionEventPayloads';
import type { SyncMembers } from './syncMembers';

/**
 * The part of the engine that these handlers use. It is also what applyAppendedMessage receives.
 */
type Sync = Pick<
  SyncMembers,
  | 'addActivityUpdate'
  | 'reloadSessionMessages'
  | 'sessionsSync'
  | 'transcriptScopes'
  | 'upsertSessionMessages'
>;

/**
 * The handlers begin with admit, which waits, and look up the session in the store after that, so
 * they work on the row as it is by then.
 */
export class SessionEvents {
  constructor(private readonly sync: Sync) {}

  readonly handleMessageAppended = async (payload: unknown): Promise<void> => {
    const event = await this.admit(payload);
    if (!event) return;
    const { sid, message, transient } = event;
    // A piece of a reply still being written goes to the live stream, with or without a
    // subscriber. One that isn't text is ignored and causes no reload.
    if (transient === true) {
      if (typeof message === 'string') applyTransientSessionRecord(sid, parseLocalShellRawRecord(message));
    } else if (hasLiveSubscriber(sid) && !applyAppendedMessage(this.sync, sid, message)) {
      // Reached when somebody is looking and the message couldn't be read. The whole transcript is
      // then loaded again, unless it has a cursor.
      if (!supportsTranscriptCursor(sid)) this.sync.reloadSessionMessages(sid);
    }
  };

  readonly handleSocketStateUpdate = async (payload: unknown): Promise<void> => {
    const event = await this.admit(payload);
    // A refused event gives null here without reaching sessionOrReload, so it doesn't cause the
    // lists to be read.
    const session = event && this.sessionOrReload(event.sid);
    if (!session) return;
    // After a failure the earlier agent state stays in place with its version.
    const updated = attempt(
      () => withAgentState(session, event.agentState, event.expectedVersion),
      () => frontendLog(`📥 update-state parse error for ${event.sid}`, 'warn'),
    );
    if (updated) storage.getState().applySessions([updated]);
  };

  readonly handleSocketMetadataUpdate = async (payload: unknown): Promise<void> => {
    const event = await this.admit(payload);
    const session = event && this.sessionOrReload(event.sid);
    // The session is looked up before the text is checked, so an unknown session is asked for even
    // if its metadata are no text.
    if (!session || typeof event.metadata !== 'string') return;
    const updated = attempt(
      () => withMetadata(session, event.metadata, event.expectedVersion),
      () => this.sync.sessionsSync.invalidate(),
    );
    if (updated) storage.getState().applySessions([updated]);
  };

  readonly handleSocketSessionAlive = async (payload: unknown): Promise<void> => {
    const event = await this.admit(payload);
    if (!event) return;
    // A heartbeat carries its time in the field time and proves that the session is active, so
    // both are set over the payload. This happens for a session not in the store too.
    this.sync.addActivityUpdate(activityOf(event.sid, { ...event, active: true, activeAt: event.time }));

    const session = storage.getState().sessions.get(event.sid);
    if (!session) return;
    // A value that is no number keeps the current one: a threshold of '9' changes nothing.
    const contextTokens = numberOr(event.contextTokens, session.contextTokens);
    const compressionThreshold = numberOr(event.compressionThreshold, session.compressionThreshold);
    // Each heartbeat includes both, and they hardly ever change.
    const isNews =
      contextTokens !== session.contextTokens || compressionThreshold !== session.compressionThreshold;
    // With 10 stored, a heartbeat with 10 writes nothing and one with 11 does. Without this check,
    // each heartbeat would replace the session in the store.
    if (isNews) storage.getState().applySessions([{ ...session, contextTokens, compressionThreshold }]);
  };

  /**
   * Null for a payload that is no session event or belongs to an account that has signed out, and in the desktop host for
   * this computer's sessions, whose daemon sends its events directly.
   */
  private async admit(payload: unknown): Promise<(EventPayload & { sid: string }) | null> {
    if (!isJsonObject(payload) || typeof payload.sid !== 'string') return null;
    const { sid } = payload;
    // Has to be taken before the await below. Taken afterwards, it would already belong to a new
    // account and the comparison would prove nothing.
    const epoch = this.sync.transcriptScopes.captureEpoch();
    if (await isLocalDesktopSession(sid)) return null;
    // Setting sid again gives the result its checked type, as the spread alone leaves it unknown.
    return this.sync.transcriptScopes.ownsEpoch(epoch) ? { ...payload, sid } : null;
  }

  /** An unknown session arrives with the next lists. */
  private sessionOrReload(sessionId: string): Session | null {
    // Turns undefined into null, so that callers have one value for a missing session.
    const session = storage.getState().sessions.get(sessionId) ?? null;
    if (!session) this.sync.sessionsSync.invalidate();
    return session;
  }
}

async function isLocalDesktopSession(sessionId: string): Promise<boolean> {
  // Outside the desktop host the first check settles it, and the computer's own id isn't looked
  // up.
  return isTauri() && isMachineThisComputer(storage.getState().sessions.get(sessionId)?.metadata?.machineId);
}
