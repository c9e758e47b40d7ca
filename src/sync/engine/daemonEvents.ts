/**
 * Every event that a machine's daemon sends, with what it does. The daemon beside the app sends its events directly; those
 * of other machines' daemons are relayed by the server. The two paths differ only where the table says so.
 */
import { errorText } from '@/utils/errorText';
import { asJsonObject, isJsonObject, textOf } from '@/utils/json';
import { frontendLog } from '@/utils/tauri';
import { type AppEventName, publishAppEvent } from '../machines/appEvents';
import { readSessionRow } from '../ops/sessionRow';
import { hasLocalSubmissions } from '../outbox/pendingQueueSync';
import { fetchDaemonHello } from '../socket/daemonHello';
import { storage } from '../store/storage';
import { applyTransientSessionRecord } from '../transcript/live/transientRecords';
import { hasLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { parseLocalShellRawRecord } from '../transcript/records/persistedRows';
import type { RawRecord } from '../transcript/records/rawRecord';
import { parseAppendedLocalSessionMessage } from '../transcript/records/recordReaders';
import type { TranscriptSyncEventOf } from '../transcript/windowSync/transcriptSyncState';
import { supportsTranscriptCursor, supportsTranscriptViewSyncV2 } from '../transcriptLoader/openRoute';
import {
  applyAgentProfileNameUpdate,
  dispatchDaemonPushEvent,
  dispatchHostEventPayload,
  dispatchLlmProfilesUpdated,
  dispatchLocalAuthEvent,
  dispatchMachineSnapshotPayload,
  dispatchScheduledTasksUpdatedPayload,
  isOfAnotherMachine,
} from './daemonPayloads';
import { featurePorts } from './featurePorts';
import { forgetDeletedSession } from './forgetSession';
import { mountedSessionUpsert } from './mountedSessionUpsert';
import {
  BROWSER_PANE_COMMAND_CHANNEL,
  isMachineLocalRelayChannel,
  relayedBrowserPaneTabsSync,
} from './relayPolicy';
import {
  activityOf,
  applyAppendedMessage,
  applyMetadataUpdate,
  applyProjectArchived,
  applyStateUpdate,
  applySubagentsUpdate,
  applyUnreadChange,
  type EventPayload,
  numberOr,
} from './sessionEventPayloads';
import type { SyncMembers } from './syncMembers';
import type { TransientTypewriters } from './transientTypewriters';

export type DaemonEventMembers = Pick<
  SyncMembers,
  | 'addActivityUpdate'
  | 'encryption'
  | 'invalidatePendingQueue'
  | 'onSessionDirtyHint'
  | 'profileSync'
  | 'refreshSessionsOfReturned'
  | 'reloadSessionMessages'
  | 'sessionsSync'
  | 'transcriptCursor'
  | 'transcriptSyncRunner'
  | 'upsertSessionMessages'
>;

type Sync = DaemonEventMembers;
type Typewriters = Pick<TransientTypewriters, 'flushTransientTypewriter' | 'handleTransientRecord'>;

/** The machine that sent a relayed event. The guard is current while the same account is signed in. */
type Sender = { machineId: string; guard?: { current(): boolean } };

type DaemonEvent = {
  /** The field with the id of what the event is about. Without it the event is ignored. */
  about?: 'sessionId' | 'machineId';
  /** In which notification the server relays the event: in one of its own, or in the one that wraps events of sessions. */
  relay?: 'daemon-notification' | 'local-session-event';
  /** Applies the event, whichever path it took. */
  apply?: (sync: Sync, id: string, payload: EventPayload, sender?: Sender) => void;
  /** A condition for relayed events only. In any case, a machine may send events only about itself and its own sessions. */
  relayedIf?: (id: string, payload: EventPayload) => boolean;
  /** Instead of `apply`, where the two paths do different things, or only one of them is used. */
  applyLocal?: (sync: Sync, id: string, payload: EventPayload, typewriters: Typewriters) => void;
  applyRelayed?: (sync: Sync, id: string, payload: EventPayload, sender: Sender) => void;
};

const OF_SESSION = { about: 'sessionId', relay: 'local-session-event' } as const;

/** By name, in the order in which the app subscribes to them. */
const DAEMON_EVENTS = new Map(
  Object.entries<DaemonEvent>({
    'local-session:pending-queue': {
      ...OF_SESSION,
      apply: (sync, id) => sync.invalidatePendingQueue(id),
      relayedIf: (id) => hasLiveSubscriber(id) || hasLocalSubmissions(id),
    },
    'local-session:state-update': {
      ...OF_SESSION,
      apply: applyStateUpdate,
      relayedIf: (id) => storage.getState().sessions.has(id),
    },
    'local-session:dirty': { ...OF_SESSION, apply: (sync, id, hint) => sync.onSessionDirtyHint(id, hint) },
    'local-session:metadata-update': { ...OF_SESSION, apply: applyMetadataUpdate },
    'local-session:session-upsert': {
      relay: 'local-session-event',
      applyLocal: applyUpsert,
      applyRelayed: applyRelayedUpsert,
    },
    'local-session:project-archived': {
      about: 'machineId',
      relay: 'local-session-event',
      apply: applyProjectArchived,
    },
    'local-session:unread-changed': { ...OF_SESSION, apply: applyUnreadChange },
    'local-session:session-removed': { ...OF_SESSION, applyRelayed: forgetDeletedSession },
    'agent-profile-updated': {
      relay: 'local-session-event',
      apply: (_sync, _id, payload, sender) => applyAgentProfileNameUpdate(payload, sender?.machineId),
    },
    'llm-profiles-updated': {
      about: 'machineId',
      relay: 'daemon-notification',
      apply: (_sync, machineId) => dispatchLlmProfilesUpdated(machineId),
    },
    'scheduled-tasks-updated': {
      relay: 'local-session-event',
      apply: (_sync, _id, payload) => dispatchScheduledTasksUpdatedPayload(payload),
    },
    'wobba-updated': { relay: 'local-session-event', apply: publishOwn('norvo:wobba-updated') },
    'machine-snapshot-update': {
      about: 'machineId',
      relay: 'daemon-notification',
      apply: (_sync, machineId, snapshot) => dispatchMachineSnapshotPayload(machineId, snapshot),
    },
    'diag-pull-client-ring': {
      relay: 'daemon-notification',
      apply: (_sync, _id, payload) => void dispatchDaemonPushEvent(payload),
    },
    'local-auth-event': { applyLocal: (_sync, _id, payload) => dispatchLocalAuthEvent(payload) },
    'card-updated': { relay: 'daemon-notification', apply: publishOwn('norvo:card-updated', 'card') },
    'work-item-updated': { relay: 'daemon-notification', apply: publish('norvo:work-item-updated') },
    'user-question-updated': {
      relay: 'daemon-notification',
      apply: publishOwn('norvo:user-question-updated', 'question'),
    },
    'secret-prompt-updated': {
      relay: 'daemon-notification',
      apply: publishOwn('norvo:secret-prompt-updated', 'prompt'),
    },
    'device-tool-request': {
      relay: 'daemon-notification',
      applyRelayed: publishOwn('norvo:device-tool-request'),
    },
    'project-prompt-truncated': { applyLocal: (_sync, _id, notice) => void showPromptTruncated(notice) },
    'local-session:alive': {
      ...OF_SESSION,
      apply: (sync, id, payload) => sync.addActivityUpdate(activityOf(id, payload)),
    },
    'local-session:message-appended': {
      ...OF_SESSION,
      applyLocal: applyMessage,
      applyRelayed: applyRelayedMessage,
    },
    'local-session:transient': {
      ...OF_SESSION,
      applyLocal: (_sync, id, payload, typewriters) =>
        typewriters.handleTransientRecord(id, rawRecordOf(payload)),
      applyRelayed: (_sync, id, payload) => void applyTransientSessionRecord(id, rawRecordOf(payload)),
    },
    'feature-flags-changed': {
      relay: 'local-session-event',
      applyLocal: askLocalDaemon,
      applyRelayed: applyRelayedFeatures,
    },
    'live-feature-changed': {
      relay: 'local-session-event',
      applyLocal: askLocalDaemon,
      applyRelayed: applyRelayedFeatures,
    },
    'local-session:live-mode-marked': { ...OF_SESSION, apply: applyLiveMode },
    'local-session:subagents-updated': { ...OF_SESSION, apply: applySubagentsUpdate },
    // These are only relayed. The local daemon sends the first as "local-host-event", which the bridge handles, and the
    // second straight to the browser pane.
    'host-event': {
      relay: 'daemon-notification',
      applyRelayed: (sync, _id, payload) => dispatchHostEventPayload(sync, payload),
    },
    [BROWSER_PANE_COMMAND_CHANNEL]: {
      relay: 'daemon-notification',
      applyRelayed: dispatchBrowserPaneCommand,
    },
  }),
);

export type LocalListener = readonly [event: string, handle: (payload: unknown) => void];

export function localSessionListeners(sync: Sync, typewriters: Typewriters): LocalListener[] {
  const listeners: LocalListener[] = [];
  for (const [name, event] of DAEMON_EVENTS) {
    const { apply, applyLocal } = event;
    if (!apply && !applyLocal) continue;
    const handle = (message: unknown) => {
      const payload = asJsonObject(message);
      const id = subjectOf(name, event, payload);
      if (id === null) return;
      if (applyLocal) applyLocal(sync, id, payload, typewriters);
      else apply?.(sync, id, payload);
    };
    listeners.push([name, handle]);
  }
  return listeners;
}

/** Applies an event that the server relays from another machine's daemon. */
export function dispatchDaemonNotification(sync: Sync, channel: string, data: unknown, sender: Sender): void {
  try {
    if (isMachineLocalRelayChannel(channel)) {
      frontendLog(`📥 daemon-notification: dropping relayed machine-local channel ${channel}`, 'debug');
    } else if (channel === 'local-session-event') {
      const wrapped = asJsonObject(data);
      if (isJsonObject(wrapped.payload)) {
        applyRelayedEvent(sync, channel, textOf(wrapped.channel), wrapped.payload, sender);
      }
    } else {
      applyRelayedEvent(sync, 'daemon-notification', channel, asJsonObject(data), sender);
    }
  } catch (error) {
    frontendLog(`daemon-notification dispatch error (${channel}): ${errorText(error)}`, 'warn');
  }
}

function applyRelayedEvent(
  sync: Sync,
  relay: DaemonEvent['relay'],
  name: string,
  payload: EventPayload,
  sender: Sender,
): void {
  const event = DAEMON_EVENTS.get(name);
  if (!event || event.relay !== relay) {
    frontendLog(`📥 ${relay}: unknown channel ${name}`, 'debug');
    return;
  }
  const id = subjectOf(name, event, payload);
  if (id === null) return;
  const machineId =
    event.about === 'sessionId' ? storage.getState().sessions.get(id)?.metadata?.machineId : id;
  if (isOfAnotherMachine(machineId, sender.machineId)) return;
  if (event.relayedIf && !event.relayedIf(id, payload)) return;
  const apply = event.applyRelayed ?? event.apply;
  apply?.(sync, id, payload, sender);
}

/** Null when the event lacks the id that it needs; empty when it needs none. */
function subjectOf(name: string, { about }: DaemonEvent, payload: EventPayload): string | null {
  if (!about) return '';
  const id = textOf(payload[about]);
  if (!id) frontendLog(`📥 ${name}: missing ${about}`, 'debug');
  return id || null;
}

function publish(name: AppEventName) {
  return (_sync: Sync, _id: string, payload: EventPayload) => publishAppEvent(name, payload);
}

/**
 * For what the user answers or loses. A machine that could speak for another one would get its secrets, or show harmless words
 * above its payments.
 * @param record the field that holds what the event is about, if that isn't the payload itself
 */
function publishOwn(name: AppEventName, record?: 'card' | 'question' | 'prompt') {
  return (_sync: Sync, _id: string, payload: EventPayload, sender?: Sender) => {
    if (!sender?.machineId) return publishAppEvent(name, payload);
    const { machineId, sourceMachineId, sessionId } = asJsonObject(record ? payload[record] : payload);
    const session = storage.getState().sessions.get(textOf(sessionId));
    const named = [payload.machineId, machineId, sourceMachineId, session?.metadata?.machineId];
    if (named.some((id) => isOfAnotherMachine(id, sender.machineId))) return;
    publishAppEvent(name, { ...payload, machineId: sender.machineId });
  };
}

function rawRecordOf({ payload }: EventPayload): RawRecord | null {
  return parseLocalShellRawRecord(textOf(payload));
}

function applyUpsert(_sync: Sync, _id: string, { session }: EventPayload): void {
  const { localMachineId, applySessions } = storage.getState();
  const row = readSessionRow(session, localMachineId ?? '');
  if (row) applySessions([row]);
}

function applyRelayedUpsert(sync: Sync, _id: string, { session }: EventPayload, { machineId }: Sender): void {
  const row = readSessionRow(session, machineId);
  if (!row || isOfAnotherMachine(row.metadata?.machineId, machineId)) return;
  const { sessions, sessionMessages, applySessions } = storage.getState();
  const verdict = mountedSessionUpsert(
    sessions.get(row.id),
    row,
    hasLiveSubscriber(row.id),
    sessionMessages.get(row.id)?.messages,
  );
  if (verdict === 'ignore') return;
  applySessions([row]);
  if (verdict === 'recover') sync.reloadSessionMessages(row.id);
}

function applyMessage(
  sync: Sync,
  sessionId: string,
  { message }: EventPayload,
  typewriters: Typewriters,
): void {
  if (!hasLiveSubscriber(sessionId)) return;
  frontendLog(`📥 local-session:message-appended ${sessionId}`, 'debug');
  typewriters.flushTransientTypewriter(sessionId);
  applyMessageAndReload(sync, sessionId, message);
  sync.invalidatePendingQueue(sessionId);
}

function applyRelayedMessage(sync: Sync, sessionId: string, { message }: EventPayload): void {
  if (!hasLiveSubscriber(sessionId)) return;
  const append = liveAppendOf(sync, sessionId, message);
  if (append) void sync.transcriptSyncRunner.dispatch(sessionId, append);
  else applyMessageAndReload(sync, sessionId, message);
  if (hasLocalSubmissions(sessionId)) sync.invalidatePendingQueue(sessionId);
}

function applyMessageAndReload(sync: Sync, sessionId: string, message: unknown): void {
  applyAppendedMessage(sync, sessionId, message);
  if (!supportsTranscriptCursor(sessionId)) sync.reloadSessionMessages(sessionId);
}

/** Null when the session's transcript is not kept as a window, or the message has no place there. */
function liveAppendOf(
  sync: Sync,
  sessionId: string,
  message: unknown,
): TranscriptSyncEventOf<'live-append'> | null {
  const row = parseAppendedLocalSessionMessage(message);
  const { seq, ledgerEpoch, prevSeq } = asJsonObject(message);
  if (!row || typeof seq !== 'number' || !supportsTranscriptViewSyncV2(sessionId)) return null;
  const window = sync.transcriptSyncRunner.state(sessionId);
  if (window.phase !== 'first_painted') return null;
  return {
    kind: 'live-append',
    ledgerEpoch: numberOr(ledgerEpoch, window.ledgerEpoch),
    entry: { ...row, seq, payloadMode: 'skeleton' },
    prevSeq: numberOr(prevSeq, window.windowSeqs.highest),
  };
}

function applyLiveMode(sync: Sync, sessionId: string): void {
  frontendLog(`📥 local-session:live-mode-marked ${sessionId}`, 'debug');
  sync.sessionsSync.invalidate();
}

/** The features of the daemon beside the app have changed, so its capabilities are fetched again. */
function askLocalDaemon(): void {
  const { localMachineId } = storage.getState();
  if (localMachineId) void fetchDaemonHello(localMachineId);
}

function applyRelayedFeatures(sync: Sync, _id: string, payload: EventPayload): void {
  const machineId = textOf(payload.machineId);
  if (machineId) void fetchDaemonHello(machineId);
  sync.profileSync.invalidate();
}

async function showPromptTruncated(notice: EventPayload): Promise<void> {
  try {
    await featurePorts.handleProjectPromptTruncated(notice);
  } catch (error) {
    frontendLog(`project-prompt-truncated handler failed: ${errorText(error)}`, 'warn');
  }
}

/** Only the machine on which a session runs shows its browser pane. */
function dispatchBrowserPaneCommand(
  _sync: Sync,
  _id: string,
  payload: EventPayload,
  { machineId, guard }: Sender,
): void {
  const command = relayedBrowserPaneTabsSync(BROWSER_PANE_COMMAND_CHANNEL, payload);
  if (!command) {
    frontendLog(`📥 browser-pane-command: ignoring non-relayable command ${payload.command}`, 'debug');
    return;
  }
  const { sessions } = storage.getState();
  if (!guard?.current() || !machineId) return;
  if (sessions.get(textOf(command.sessionId))?.metadata?.machineId !== machineId) return;
  featurePorts.ingestRelayedPaneReadModel(command, machineId, guard);
}
