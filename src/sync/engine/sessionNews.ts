/** How the app reads what machines tell of their sessions, whichever road it takes. */
import { errorText } from '@/utils/errorText';
import { isJsonObject } from '@/utils/json';
import { publishAppEvent } from '../machines/appEvents';
import { readMetadata } from '../ops/sessionRow';
import { type AgentState, AgentStateSchema } from '../session/agentState';
import { storage } from '../store/storage';
import type { IncomingSession, Session } from '../store/types';
import { hasLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { applyAppendedPersistedSessionMessage } from '../transcript/records/replayPersistedRows';
import type { ActivityUpdate } from './activityAccumulator';
import type { SyncMembers } from './syncMembers';

export type News = Readonly<Record<string, unknown>>;

/** Hears only news that name their session. */
export function ofSession(hear: (sessionId: string, news: News) => void): (payload: unknown) => void {
  return (payload) => {
    if (!isJsonObject(payload)) return;
    const { sessionId } = payload;
    if (typeof sessionId === 'string' && sessionId) hear(sessionId, payload);
  };
}

/**
 * Writes the rows of sessions. News overtake each other on their way, and a list may have been asked for before them: of a
 * session's metadata, and of its agent state, the higher version stays.
 * @param heldWhenAsked for rows that a machine was asked for: no version that was held by then can have overtaken them
 */
export function applySessionRows(
  rows: readonly IncomingSession[],
  heldWhenAsked?: ReadonlyMap<string, Session>,
): void {
  const { sessions, applySessions } = storage.getState();
  applySessions(rows.map((row) => withNewestRecords(sessions.get(row.id), row, heldWhenAsked?.get(row.id))));
}

function withNewestRecords(
  held: Session | undefined,
  row: IncomingSession,
  heldWhenAsked: Session | undefined,
): IncomingSession {
  // Each machine counts for itself.
  if (!held || held.metadata?.machineId !== row.metadata?.machineId) return row;
  // A machine that has lost its count begins anew at a lower version.
  const isOvertaken = (version: 'metadataVersion' | 'agentStateVersion') =>
    row[version] < held[version] && heldWhenAsked?.[version] !== held[version];
  const { metadata, metadataVersion, agentState, agentStateVersion } = held;
  const newest = isOvertaken('metadataVersion') ? { ...row, metadata, metadataVersion } : row;
  return isOvertaken('agentStateVersion') ? { ...newest, agentState, agentStateVersion } : newest;
}

/** Fails on a text that can't be read. Without a text there are no requests. */
export function withAgentState(session: Session, text: unknown, version: unknown): Session {
  const agentState: AgentState | null = text ? AgentStateSchema.parse(JSON.parse(String(text))) : null;
  return { ...session, agentState, agentStateVersion: numberOr(version, session.agentStateVersion) };
}

/** Fails on a text that doesn't tell where the session works. Other fields that can't be read are left out. */
export function withMetadata(session: Session, text: unknown, version: unknown): Session {
  const record: unknown = JSON.parse(String(text));
  if (!isJsonObject(record) || typeof record.path !== 'string') throw new Error('no session metadata');
  const metadata = readMetadata(record, session.metadata?.machineId ?? '');
  return { ...session, metadata, metadataVersion: numberOr(version, session.metadataVersion) };
}

/** Gives null after a failure. */
export function attempt<T>(run: () => T, onFailure: (error: unknown) => void = () => {}): T | null {
  try {
    return run();
  } catch (error) {
    onFailure(error);
    return null;
  }
}

export function activityOf(id: string, news: News): ActivityUpdate {
  const { active, activeAt, thinking, thinkingStatus, backgroundRunCount } = news;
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

/** False when the value is no message: what it told then has to be read from the transcript. */
export function applyAppendedMessage(
  sync: Pick<SyncMembers, 'applySessions' | 'upsertSessionMessages'>,
  sessionId: string,
  message: unknown,
): boolean {
  const { ledgerEpoch } = isJsonObject(message) ? message : {};
  const windowEpoch = storage.getState().sessionMessages.get(sessionId)?.ledgerEpoch ?? 0;
  // The transcript was rewound while the message was on its way: the machine no longer has it.
  if (numberOr(ledgerEpoch, windowEpoch) < windowEpoch) return true;
  return applyAppendedPersistedSessionMessage(
    sessionId,
    message,
    (sessions) => sync.applySessions(sessions),
    (id, messages) => sync.upsertSessionMessages(id, messages),
  );
}

type Tell = (text: string) => void;

/** `tell` hears how it went. */
export function applyStateUpdate(
  sync: Pick<
    SyncMembers,
    'applySessions' | 'invalidatePendingQueue' | 'reloadSessionMessages' | 'supportsTranscriptCursor'
  >,
  sessionId: string,
  { agentState, version }: News,
  tell: Tell = () => {},
): void {
  const session = storage.getState().sessions.get(sessionId);
  if (!session) {
    tell(`${sessionId}: session not loaded, skipping`);
    return;
  }
  const updated = attempt(
    () => withAgentState(session, agentState, version),
    (error) => tell(`parse error: ${errorText(error)}`),
  );
  if (!updated) return;
  tell(`${sessionId} v=${version} reqs=${Object.keys(updated.agentState?.requests ?? {}).length}`);
  sync.applySessions([updated]);
  if (!hasLiveSubscriber(sessionId)) return;
  sync.invalidatePendingQueue(sessionId);
  if (!sync.supportsTranscriptCursor(sessionId)) sync.reloadSessionMessages(sessionId);
}

/** A session that is not known comes with the next lists. */
export function applyMetadataUpdate(
  sync: Pick<SyncMembers, 'applySessions' | 'sessionsSync'>,
  sessionId: string,
  { metadata, version }: News,
  tell: Tell = () => {},
): void {
  if (typeof metadata !== 'string') return;
  const session = storage.getState().sessions.get(sessionId);
  if (!session) {
    sync.sessionsSync.invalidate();
    return;
  }
  const updated = attempt(
    () => withMetadata(session, metadata, version),
    (error) => tell(`parse error: ${errorText(error)}`),
  );
  if (updated) sync.applySessions([updated]);
}

export function applySubagentsUpdate(
  sync: Pick<SyncMembers, 'sessionsSync'>,
  sessionId: string,
  { kind }: News,
): void {
  if (subagentsUpdateRefreshesSessions(kind)) sync.sessionsSync.invalidate();
  publishAppEvent('norvo:subagents-updated', { sessionId });
}

/** Sub-agents that only went on change nothing in the lists. */
export function subagentsUpdateRefreshesSessions(kind: unknown): boolean {
  return kind !== 'updated';
}

export function applyUnreadChange(sessionId: string, { unread, lastReplyTurnId }: News): void {
  if (typeof unread !== 'boolean') return;
  const turnId = typeof lastReplyTurnId === 'string' ? lastReplyTurnId : null;
  storage.getState().applySessionUnread(sessionId, unread, turnId);
}

export function applyProjectArchived(payload: unknown): void {
  const { machineId, workdir } = isJsonObject(payload) ? payload : {};
  if (typeof machineId === 'string' && typeof workdir === 'string') {
    storage.getState().deleteThreadProject(machineId, workdir);
  }
}

export function numberOr<T>(value: unknown, otherwise: T): number | T {
  return typeof value === 'number' ? value : otherwise;
}
