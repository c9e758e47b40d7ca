/** The session events of other machines' daemons, as the server passes them on. */

import { isJsonObject } from '@/utils/json';
import { frontendLog } from '@/utils/tauri';
import { publishAppEvent } from '../machines/appEvents';
import { readSessionRow } from '../ops/sessionRow';
import { hasLocalSubmissions } from '../outbox/pendingQueueSync';
import { fetchDaemonHello } from '../socket/daemonHello';
import { storage } from '../store/storage';
import { applyTransientSessionRecord } from '../transcript/live/transientRecords';
import { hasLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { parseLocalShellRawRecord } from '../transcript/records/persistedRows';
import { parseAppendedLocalSessionMessage } from '../transcript/records/recordReaders';
import type { TranscriptSyncEventOf } from '../transcript/windowSync/transcriptSyncState';
import {
  applyAgentProfileNameUpdate,
  dispatchScheduledTasksUpdatedPayload,
  isOfAnotherMachine,
} from './daemonPayloads';
import { forgetDeletedSession } from './forgetSession';
import { mountedSessionUpsert } from './mountedSessionUpsert';
import {
  activityOf,
  applyAppendedMessage,
  applyMetadataUpdate,
  applyProjectArchived,
  applyStateUpdate,
  applySubagentsUpdate,
  applyUnreadChange,
  type News,
  numberOr,
} from './sessionNews';
import type { SyncMembers } from './syncMembers';

/**
 * Handlers imported from other modules get the same object, so this must cover what they demand as
 * well as what is called here.
 */
export type RelayedSessionEventMembers = Pick<
  SyncMembers,
  | 'addActivityUpdate'
  | 'applySessions'
  | 'encryption'
  | 'invalidatePendingQueue'
  | 'onSessionDirtyHint'
  | 'profileSync'
  | 'reloadSessionMessages'
  | 'sessionsSync'
  | 'supportsTranscriptCursor'
  | 'supportsTranscriptViewSyncV2'
  | 'transcriptCursor'
  | 'transcriptSyncRunner'
  | 'upsertSessionMessages'
>;

type Sync = RelayedSessionEventMembers;

/** An event about a session or a project of another machine than the one that sent it is dropped. */
export function dispatchRelayedSessionEvent(
  sync: Sync,
  channel: string,
  payload: unknown,
  sourceMachineId?: string,
): void {
  if (!isJsonObject(payload)) return;
  const { sessionId } = payload;
  const hearOfSession = SESSION_EVENTS.get(channel);
  const hear = OTHER_EVENTS.get(channel);
  // The sender is checked here once for all of SESSION_EVENTS. Handlers in OTHER_EVENTS get
  // `sourceMachineId` and compare it themselves where they need to, since their payloads name a
  // machine in other places, if at all.
  if (hearOfSession) {
    if (typeof sessionId !== 'string' || !sessionId) return;
    // The owner is taken from the stored session. A machineId in the payload has no say here.
    const machineId = storage.getState().sessions.get(sessionId)?.metadata?.machineId;
    if (!isOfAnotherMachine(machineId, sourceMachineId)) hearOfSession(sync, sessionId, payload);
  } else if (hear) {
    hear(sync, payload, sourceMachineId);
  } else {
    frontendLog(`📥 local-session-event: unknown channel ${channel}`, 'debug');
  }
}

type HearOfSession = (sync: Sync, sessionId: string, news: News) => void;

/**
 * When an entry runs, the id is a non-empty string and the sender has been compared with the
 * session's machine. The fields in `news` are still unchecked, so an entry has to test those it
 * relies on.
 */
const SESSION_EVENTS = new Map<string, HearOfSession>([
  [
    'local-session:pending-queue',
    (sync, id) => {
      // Without a live subscriber or a local submission, the event doesn't cause the queue to be
      // read again.
      if (hasLiveSubscriber(id) || hasLocalSubmissions(id)) sync.invalidatePendingQueue(id);
    },
  ],
  ['local-session:state-update', ifVersioned(applyStateUpdate)],
  ['local-session:dirty', (sync, id, news) => sync.onSessionDirtyHint(id, news)],
  ['local-session:metadata-update', ifVersioned(applyMetadataUpdate)],
  ['local-session:unread-changed', (_sync, id, news) => applyUnreadChange(id, news)],
  ['local-session:session-removed', forgetDeletedSession],
  ['local-session:alive', (sync, id, news) => sync.addActivityUpdate(activityOf(id, news))],
  ['local-session:message-appended', applyMessage],
  [
    'local-session:transient',
    (_sync, id, { payload }) => {
      if (typeof payload === 'string') applyTransientSessionRecord(id, parseLocalShellRawRecord(payload));
    },
  ],
  ['local-session:subagents-updated', applySubagentsUpdate],
  ['local-session:live-mode-marked', (sync) => sync.sessionsSync.invalidate()],
]);

const OTHER_EVENTS = new Map<string, (sync: Sync, news: News, sourceMachineId?: string) => void>([
  ['local-session:session-upsert', applyUpsert],
  [
    'local-session:project-archived',
    (_sync, news, sourceMachineId) => {
      if (!isOfAnotherMachine(news.machineId, sourceMachineId)) applyProjectArchived(news);
    },
  ],
  ['wobba-updated', (_sync, news) => publishAppEvent('norvo:wobba-updated', news)],
  ['agent-profile-updated', applyAgentProfileNameUpdate],
  ['scheduled-tasks-updated', (_sync, news) => dispatchScheduledTasksUpdatedPayload(news)],
  ['feature-flags-changed', applyFeatureChange],
  ['live-feature-changed', applyFeatureChange],
]);

function ifVersioned(hear: HearOfSession): HearOfSession {
  return (sync, sessionId, news) => {
    if (typeof news.version === 'number') hear(sync, sessionId, news);
  };
}

/**
 * Takes in a whole session row. An unreadable row or one of another machine is dropped first, then
 * mountedSessionUpsert weighs the rest against the stored session, its subscription and its loaded
 * messages. For an open session stored with updatedAt 50 and messages up to 50, a row of 60 gives
 * `recover`: it is applied and the messages are reloaded. With messages up to 60 it is only
 * applied.
 */
function applyUpsert(sync: Sync, news: News, sourceMachineId = ''): void {
  const row = readSessionRow(news.session, sourceMachineId);
  if (!row || isOfAnotherMachine(row.metadata?.machineId, sourceMachineId)) return;
  const { sessions, sessionMessages } = storage.getState();
  const verdict = mountedSessionUpsert(
    sessions.get(row.id),
    row,
    hasLiveSubscriber(row.id),
    sessionMessages.get(row.id)?.messages,
  );
  if (verdict === 'ignore') return;
  sync.applySessions([row]);
  if (verdict === 'recover') sync.reloadSessionMessages(row.id);
}

/**
 * Without a live subscriber the message is dropped whole, and the pending queue isn't touched
 * either. Otherwise the message goes to the transcript runner if liveAppendOf can place it. If
 * not, applyAppendedMessage takes it, and a session without a transcript cursor has its messages
 * reloaded as well.
 */
function applyMessage(sync: Sync, sessionId: string, { message }: News): void {
  if (!hasLiveSubscriber(sessionId)) return;
  const append = liveAppendOf(sync, sessionId, message);
  if (append) {
    void sync.transcriptSyncRunner.dispatch(sessionId, append);
  } else {
    applyAppendedMessage(sync, sessionId, message);
    if (!sync.supportsTranscriptCursor(sessionId)) sync.reloadSessionMessages(sessionId);
  }
  if (hasLocalSubmissions(sessionId)) sync.invalidatePendingQueue(sessionId);
}

/** Null when the session's transcript is not kept as a window, or the message has no place there. */
function liveAppendOf(
  sync: Sync,
  sessionId: string,
  message: unknown,
): TranscriptSyncEventOf<'live-append'> | null {
  const row = parseAppendedLocalSessionMessage(message);
  const { seq, ledgerEpoch, prevSeq } = isJsonObject(message) ? message : {};
  if (!row || typeof seq !== 'number' || !sync.supportsTranscriptViewSyncV2(sessionId)) return null;
  const window = sync.transcriptSyncRunner.state(sessionId);
  // A window in another phase sends the message down the fallback path of applyMessage, as does an
  // unreadable message or one without a numeric seq.
  if (window.phase !== 'first_painted') return null;
  // Where the message lacks an epoch or a predecessor, the window's own values stand in: with 41
  // as the highest seq, message 42 without a prevSeq is taken to follow 41.
  return {
    kind: 'live-append',
    ledgerEpoch: numberOr(ledgerEpoch, window.ledgerEpoch),
    entry: { ...row, seq, payloadMode: 'skeleton' },
    prevSeq: numberOr(prevSeq, window.windowSeqs.highest),
  };
}

/**
 * The profile is read again on every such event, the hello only when the payload names the machine
 * to ask.
 */
function applyFeatureChange(sync: Sync, { machineId }: News): void {
  if (typeof machineId === 'string' && machineId) void fetchDaemonHello(machineId);
  sync.profileSync.invalidate();
}
