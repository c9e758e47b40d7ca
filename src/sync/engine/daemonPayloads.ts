/** Applies what a daemon announces besides the events of its sessions, whether directly or relayed by the server. */

import { notifyRequireLogin, notifyTokensRotated } from '@/auth/hostAuthBridge';
import { errorText } from '@/utils/errorText';
import { isJsonObject } from '@/utils/json';
import { frontendLog } from '@/utils/tauri';
import { apiSocket } from '../apiSocket';
import { publishAppEvent } from '../machines/appEvents';
import { getThreadOwnerProfileId } from '../session/threadSurface';
import { handleDiagPullClientRing } from '../socket/clientFlightRecorder';
import { storage } from '../store/storage';
import { type EventPayload, numberOr } from './sessionEventPayloads';
import type { SyncMembers } from './syncMembers';

/** A machine may send events only about itself. If either id is unknown, the event is accepted. */
export function isOfAnotherMachine(machineId: unknown, sourceMachineId: string | undefined): boolean {
  return Boolean(machineId && sourceMachineId) && machineId !== sourceMachineId;
}

export function dispatchHostEventPayload(sync: Pick<SyncMembers, 'sessionsSync'>, payload: unknown): void {
  if (!isJsonObject(payload)) return;
  if (payload.type !== 'background-task-updated') {
    frontendLog(`📥 host-event: unknown type ${payload.type}`, 'debug');
    return;
  }
  // Views of background tasks subscribe to the server's message of this name.
  apiSocket.dispatchLocalMessage('background-task-update', payload.task ?? {});
  sync.sessionsSync.invalidate();
}

export function dispatchMachineSnapshotPayload(machineId: string, snapshot: EventPayload): void {
  try {
    storage.getState().applyMachineSnapshot(machineId, snapshot);
  } catch (error) {
    frontendLog(`machine-snapshot-update applyMachineSnapshot error: ${errorText(error)}`, 'warn');
  }
}

export function dispatchLlmProfilesUpdated(machineId: string): void {
  frontendLog(`📥 llm-profiles-updated: requesting daemon model catalog for ${machineId}`, 'debug');
  publishAppEvent('norvo:llm-profiles-updated', { machineId });
}

export function dispatchScheduledTasksUpdatedPayload(payload: EventPayload): void {
  const { action, taskId, sessionId, machineId, updatedAt } = payload;
  publishAppEvent('norvo:scheduled-tasks-updated', {
    action: textOrNull(action),
    taskId: textOrNull(taskId),
    sessionId: textOrNull(sessionId),
    machineId: textOrNull(machineId),
    updatedAt: numberOr(updatedAt, Date.now()),
  });
}

/** Conversations bear the name of their persona. Personas of different machines may have the same id. */
export function applyAgentProfileNameUpdate(payload: EventPayload, sourceMachineId?: string): void {
  const profileId = textOrNull(payload.profileId)?.trim();
  const name = textOrNull(payload.name)?.trim();
  if (!profileId || !name) return;
  const renamed = [...storage.getState().sessions.values()].flatMap((session) => {
    const { metadata } = session;
    const isNamed = metadata && getThreadOwnerProfileId(session) === profileId;
    if (!isNamed || isOfAnotherMachine(metadata.machineId, sourceMachineId)) return [];
    return { ...session, metadata: { ...metadata, name } };
  });
  if (renamed.length > 0) storage.getState().applySessions(renamed);
}

/** A daemon requests this client's record of calls, for a diagnosis. */
export async function dispatchDaemonPushEvent(request: EventPayload): Promise<void> {
  try {
    await handleDiagPullClientRing(request, apiSocket.callTypedRpc, storage.getState().localMachineId);
  } catch (error) {
    frontendLog(`diag-pull-client-ring error: ${errorText(error)}`, 'warn');
  }
}

/** The daemon keeps the sign-in: it renews the tokens, and requests a new sign-in when it can't. */
export function dispatchLocalAuthEvent(event: EventPayload): void {
  if (event.type === 'auth-tokens-rotated') void notifyTokensRotated(event);
  if (event.type === 'auth-require-login') void notifyRequireLogin();
}

function textOrNull(value: unknown): string | null {
  return typeof value === 'string' ? value : null;
}
