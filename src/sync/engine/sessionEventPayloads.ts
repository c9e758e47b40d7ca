/** Reads and applies the events that machines send of their sessions, whether directly or through the server. */
import { errorText } from '@/utils/errorText';
import { isJsonObject } from '@/utils/json';
import { frontendLog } from '@/utils/tauri';
import { publishAppEvent } from '../machines/appEvents';
import { readMetadata } from '../ops/sessionRow';
import { type AgentState, AgentStateSchema } from '../session/agentState';
import { storage } from '../store/storage';
import type { IncomingSession, Session } from '../store/types';
import { hasLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { applyAppendedPersistedSessionMessage } from '../transcript/records/replayPersistedRows';
import { supportsTranscriptCursor } from '../transcriptLoader/openRoute';
import type { ActivityUpdate } from './activityAccumulator';
import type { SyncMembers } from './syncMembers';

/**
 * Nothing is known of the fields' types, so the functions below check each one before they rely on
 * it.
 */
export type EventPayload = Readonly<Record<string, unknown>>;

/** Fails on a text that can't be read. Without a text there are no requests. */
export function withAgentState(session: Session, text: unknown, version: unknown): IncomingSession {
  // Null, undefined and an empty text all mean no agent state. Other text has to parse as JSON and
  // then fit the schema, and either step may throw, so callers wrap this in attempt.
  const agentState: AgentState | null = text ? AgentStateSchema.parse(JSON.parse(String(text))) : null;
  // Without a numeric version the field is undefined, and the store keeps its own: a session at
  // version 4 stays at 4.
  return { ...session, agentState, agentStateVersion: numberOr(version, undefined) };
}

/** Fails on a text without the session's folder. Other unreadable fields are left out. */
export function withMetadata(session: Session, text: unknown, version: unknown): IncomingSession {
  // A missing text becomes the word 'undefined', which is no JSON, so it fails here like any
  // broken text.
  const record: unknown = JSON.parse(String(text));
  if (!isJsonObject(record) || typeof record.path !== 'string') throw new Error('no session metadata');
  // The machine already known goes along, since a record may consist of no more than a path.
  const metadata = readMetadata(record, session.metadata?.machineId ?? '');
  // Versions aren't compared here. The store does that: after version 6, a late version 5 leaves
  // the session as it was.
  return { ...session, metadata, metadataVersion: numberOr(version, undefined) };
}

/** Returns null after a failure. */
export function attempt<T>(run: () => T, onFailure: (error: unknown) => void = () => {}): T | null {
  try {
    return run();
  } catch (error) {
    onFailure(error);
    return null;
  }
}

export function activityOf(id: string, payload: EventPayload): ActivityUpdate {
  // The flags are true for exactly true, so a missing or odd value counts as false, and a missing
  // time becomes the present. The two optional fields are left out entirely when they have the
  // wrong type, instead of being set to undefined.
  const { active, activeAt, thinking, thinkingStatus, backgroundRunCount } = payload;
  return {
    type: 'activity',
    id,
    active: active === true,
    activeAt: numberOr(activeAt, Date.now()),
    thinking: thinking === true,
    ...(typeof thinkingStatus === 'string' && { thinkingStatus }),
    ...(typeof backgroundRunCount === 'number' && { backgroundRunCount }),
  };
}

/** False when the value is no readable message, which then has to be read from the transcript. */
export function applyAppendedMessage(
  sync: Pick<SyncMembers, 'upsertSessionMessages'>,
  sessionId: string,
  message: unknown,
): boolean {
  // A message that is no object has no epoch and is treated as one of the current window.
  const { ledgerEpoch } = isJsonObject(message) ? message : {};
  // A session without loaded messages counts as epoch 0. With the window at epoch 2, a message of
  // epoch 1 is dropped, while one of epoch 2 or without an epoch goes on.
  const windowEpoch = storage.getState().sessionMessages.get(sessionId)?.ledgerEpoch ?? 0;
  // The transcript was rewound while the message was on its way: the machine no longer has it.
  if (numberOr(ledgerEpoch, windowEpoch) < windowEpoch) return true;
  // The result is passed on as it is, since false tells the caller to fall back to reading the
  // transcript.
  return applyAppendedPersistedSessionMessage(sessionId, message, (id, messages) =>
    sync.upsertSessionMessages(id, messages),
  );
}

export function applyStateUpdate(
  sync: Pick<SyncMembers, 'invalidatePendingQueue' | 'reloadSessionMessages'>,
  sessionId: string,
  { agentState, version }: EventPayload,
): void {
  const log = (text: string) => frontendLog(`📥 local-session:state-update ${text}`, 'debug');
  // In contrast to a metadata update, an unknown session leads to no reading of the lists here.
  const session = storage.getState().sessions.get(sessionId);
  if (!session) {
    log(`${sessionId}: session not loaded, skipping`);
    return;
  }
  const updated = attempt(
    () => withAgentState(session, agentState, version),
    (error) => log(`parse error: ${errorText(error)}`),
  );
  // After a failure the stored session stays as it is, and nothing is refreshed.
  if (!updated) return;
  log(`${sessionId} v=${version} reqs=${Object.keys(updated.agentState?.requests ?? {}).length}`);
  storage.getState().applySessions([updated]);
  // The queue and the messages matter while somebody is looking at the session. The session's own
  // state has been stored by then in either case.
  if (!hasLiveSubscriber(sessionId)) return;
  sync.invalidatePendingQueue(sessionId);
  // A transcript with a cursor isn't reloaded from here.
  if (!supportsTranscriptCursor(sessionId)) sync.reloadSessionMessages(sessionId);
}

/** An unknown session arrives with the next lists. */
export function applyMetadataUpdate(
  sync: Pick<SyncMembers, 'sessionsSync'>,
  sessionId: string,
  { metadata, version }: EventPayload,
): void {
  // Checked before the lookup, so a payload without a text doesn't cause the lists to be read.
  if (typeof metadata !== 'string') return;
  const session = storage.getState().sessions.get(sessionId);
  if (!session) {
    sync.sessionsSync.invalidate();
    return;
  }
  const updated = attempt(
    () => withMetadata(session, metadata, version),
    (error) => frontendLog(`📥 local-session:metadata-update parse error: ${errorText(error)}`, 'debug'),
  );
  // An unreadable text is merely logged, and the previous metadata stay.
  if (updated) storage.getState().applySessions([updated]);
}

export function applySubagentsUpdate(
  sync: Pick<SyncMembers, 'sessionsSync'>,
  sessionId: string,
  { kind }: EventPayload,
): void {
  frontendLog(`📥 local-session:subagents-updated ${sessionId}`, 'debug');
  // Progress alone skips the lists, but the app event below is sent for all kinds, so open views
  // can still follow it.
  if (subagentsUpdateRefreshesSessions(kind)) sync.sessionsSync.invalidate();
  publishAppEvent('norvo:subagents-updated', { sessionId });
}

/** The progress of a sub-agent changes nothing in the lists. */
export function subagentsUpdateRefreshesSessions(kind: unknown): boolean {
  // A missing or unfamiliar kind counts as a change to the lists, which costs one more reading but
  // misses nothing.
  return kind !== 'updated';
}

/**
 * The unused first parameter gives this the same shape as the functions above: sync, id, payload.
 */
export function applyUnreadChange(
  _sync: unknown,
  sessionId: string,
  { unread, lastReplyTurnId }: EventPayload,
): void {
  // A missing flag must not be taken for false, which would mark the session as read.
  if (typeof unread !== 'boolean') return;
  const turnId = typeof lastReplyTurnId === 'string' ? lastReplyTurnId : null;
  storage.getState().applySessionUnread(sessionId, unread, turnId);
}

/**
 * The id is that of a machine here, not of a session, because a project is found by its machine
 * and folder.
 */
export function applyProjectArchived(_sync: unknown, machineId: string, { workdir }: EventPayload): void {
  if (typeof workdir === 'string') storage.getState().deleteThreadProject(machineId, workdir);
}

/**
 * Takes any number, including 0, and converts nothing: '9' gives the fallback. The fallback may
 * have another type, so callers can pass undefined for no value.
 */
export function numberOr<T>(value: unknown, otherwise: T): number | T {
  return typeof value === 'number' ? value : otherwise;
}
