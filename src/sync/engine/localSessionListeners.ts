/** The events of the daemon beside the app, each with what it does. They come from this device, and are believed. */
import { notifyRequireLogin, notifyTokensRotated } from '@/auth/hostAuthBridge';
import { errorText } from '@/utils/errorText';
import { isJsonObject } from '@/utils/json';
import { frontendLog } from '@/utils/tauri';
import { publishAppEvent } from '../machines/appEvents';
import { readSessionRow } from '../ops/sessionRow';
import { fetchDaemonHello } from '../socket/daemonHello';
import { storage } from '../store/storage';
import { hasLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { parseLocalShellRawRecord } from '../transcript/records/persistedRows';
import {
  applyAgentProfileNameUpdate,
  dispatchDaemonPushEvent,
  dispatchLlmProfilesUpdated,
  dispatchMachineSnapshotPayload,
  dispatchScheduledTasksUpdatedPayload,
} from './daemonPayloads';
import { featurePorts } from './featurePorts';
import {
  activityOf,
  applyAppendedMessage,
  applyMetadataUpdate,
  applyProjectArchived,
  applyStateUpdate,
  applySubagentsUpdate,
  applyUnreadChange,
  type News,
  ofSession,
} from './sessionNews';
import type { SyncMembers } from './syncMembers';
import type { TransientTypewriters } from './transientTypewriters';

export type LocalSessionMembers = Pick<
  SyncMembers,
  | 'addActivityUpdate'
  | 'applySessions'
  | 'invalidatePendingQueue'
  | 'onSessionDirtyHint'
  | 'reloadSessionMessages'
  | 'sessionsSync'
  | 'supportsTranscriptCursor'
  | 'upsertSessionMessages'
>;

export type LocalListener = readonly [event: string, hear: (payload: unknown) => void];

export function localSessionListeners(
  sync: LocalSessionMembers,
  typewriters: Pick<TransientTypewriters, 'flushTransientTypewriter' | 'handleTransientRecord'>,
): LocalListener[] {
  const applyUpsert = (payload: unknown) => {
    const { session } = isJsonObject(payload) ? payload : {};
    const row = readSessionRow(session, storage.getState().localMachineId ?? '');
    if (row) sync.applySessions([row]);
  };

  const applyMessage = (sessionId: string, { message }: News) => {
    if (!hasLiveSubscriber(sessionId)) return;
    tell('message-appended', sessionId);
    typewriters.flushTransientTypewriter(sessionId);
    applyAppendedMessage(sync, sessionId, message);
    if (!sync.supportsTranscriptCursor(sessionId)) sync.reloadSessionMessages(sessionId);
    sync.invalidatePendingQueue(sessionId);
  };

  return [
    ['local-session:pending-queue', ofSession((id) => sync.invalidatePendingQueue(id))],
    [
      'local-session:state-update',
      ofSession((id, news) => applyStateUpdate(sync, id, news, (text) => tell('state-update', text))),
    ],
    ['local-session:dirty', ofSession((id, hint) => sync.onSessionDirtyHint(id, hint))],
    [
      'local-session:metadata-update',
      ofSession((id, news) => applyMetadataUpdate(sync, id, news, (text) => tell('metadata-update', text))),
    ],
    ['local-session:session-upsert', applyUpsert],
    ['local-session:project-archived', applyProjectArchived],
    ['local-session:unread-changed', ofSession(applyUnreadChange)],
    ['agent-profile-updated', (payload) => applyAgentProfileNameUpdate(sync, payload)],
    ['llm-profiles-updated', reloadModelCatalog],
    ['scheduled-tasks-updated', dispatchScheduledTasksUpdatedPayload],
    ['wobba-updated', (payload) => publishAppEvent('norvo:wobba-updated', payload)],
    ['machine-snapshot-update', (payload) => dispatchMachineSnapshotPayload(payload)],
    [
      'diag-pull-client-ring',
      (payload) => {
        dispatchDaemonPushEvent({ channel: 'diag-pull-client-ring', payload }).catch((error) =>
          frontendLog(`diag-pull-client-ring error: ${errorText(error)}`, 'warn'),
        );
      },
    ],
    ['local-auth-event', dispatchLocalAuthEvent],
    ['card-updated', (payload) => publishAppEvent('norvo:card-updated', payload)],
    ['work-item-updated', (payload) => publishAppEvent('norvo:work-item-updated', payload)],
    ['user-question-updated', (payload) => publishAppEvent('norvo:user-question-updated', payload)],
    ['secret-prompt-updated', (payload) => publishAppEvent('norvo:secret-prompt-updated', payload)],
    ['project-prompt-truncated', showPromptTruncated],
    ['local-session:alive', ofSession((id, news) => sync.addActivityUpdate(activityOf(id, news)))],
    ['local-session:message-appended', ofSession(applyMessage)],
    [
      'local-session:transient',
      ofSession((id, { payload }) => {
        if (typeof payload === 'string') {
          typewriters.handleTransientRecord(id, parseLocalShellRawRecord(payload));
        }
      }),
    ],
    ['feature-flags-changed', askLocalDaemon],
    ['live-feature-changed', askLocalDaemon],
    [
      'local-session:live-mode-marked',
      ofSession((id) => {
        tell('live-mode-marked', id);
        sync.sessionsSync.invalidate();
      }),
    ],
    [
      'local-session:subagents-updated',
      ofSession((id, news) => {
        tell('subagents-updated', id);
        applySubagentsUpdate(sync, id, news);
      }),
    ],
  ];
}

function tell(event: string, text: string): void {
  frontendLog(`📥 local-session:${event} ${text}`, 'debug');
}

function reloadModelCatalog(payload: unknown): void {
  const { machineId } = isJsonObject(payload) ? payload : {};
  if (typeof machineId !== 'string' || !machineId) return;
  frontendLog(`📥 llm-profiles-updated: local event for machine ${machineId}`, 'debug');
  dispatchLlmProfilesUpdated(machineId);
}

/** The daemon holds the sign-in: it renews the tokens, and asks for a new one when it can't go on. */
export function dispatchLocalAuthEvent(payload: unknown): void {
  const { type } = isJsonObject(payload) ? payload : {};
  if (type === 'auth-tokens-rotated') void notifyTokensRotated(payload);
  if (type === 'auth-require-login') void notifyRequireLogin();
}

/** What the daemon can do has changed. */
function askLocalDaemon(): void {
  const { localMachineId } = storage.getState();
  if (localMachineId) void fetchDaemonHello(localMachineId);
}

async function showPromptTruncated(notice: unknown): Promise<void> {
  try {
    await featurePorts.handleProjectPromptTruncated(notice);
  } catch (error) {
    frontendLog(`project-prompt-truncated handler failed: ${errorText(error)}`, 'warn');
  }
}
