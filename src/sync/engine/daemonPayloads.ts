/** What a daemon announces beside the events of its sessions, whether directly or by way of the server. */

import { errorText } from '@/utils/errorText';
import { isJsonObject } from '@/utils/json';
import { frontendLog } from '@/utils/tauri';
import { apiSocket } from '../apiSocket';
import { publishAppEvent } from '../machines/appEvents';
import { getThreadOwnerProfileId } from '../session/threadSurface';
import { handleDiagPullClientRing } from '../socket/clientFlightRecorder';
import { storage } from '../store/storage';
import { numberOr } from './sessionNews';
import type { SyncMembers } from './syncMembers';

/** A machine speaks for itself alone. Where either of the two is not known, nothing is held against it. */
export function isOfAnotherMachine(machineId: unknown, sourceMachineId: string | undefined): boolean {
  return Boolean(machineId && sourceMachineId) && machineId !== sourceMachineId;
}

export function dispatchHostEventPayload(sync: Pick<SyncMembers, 'sessionsSync'>, payload: unknown): void {
  if (!isJsonObject(payload)) return;
  if (payload.type !== 'background-task-updated') {
    frontendLog(`📥 host-event: unknown type ${payload.type}`, 'debug');
    return;
  }
  // Whoever shows background tasks hears of them from the server, under this name.
  apiSocket.dispatchLocalMessage('background-task-update', payload.task ?? {});
  sync.sessionsSync.invalidate();
}

/** The source is given for what came by way of the server. */
export function dispatchMachineSnapshotPayload(payload: unknown, sourceMachineId?: string): void {
  if (!isJsonObject(payload)) return;
  const { machineId } = payload;
  if (typeof machineId !== 'string' || !machineId) {
    frontendLog('📥 machine-snapshot-update: missing machineId', 'debug');
    return;
  }
  if (isOfAnotherMachine(machineId, sourceMachineId)) return;
  try {
    storage.getState().applyMachineSnapshot(machineId, payload);
  } catch (error) {
    frontendLog(`machine-snapshot-update applyMachineSnapshot error: ${errorText(error)}`, 'warn');
  }
}

export function dispatchLlmProfilesUpdated(machineId: unknown): void {
  if (typeof machineId !== 'string' || !machineId) return;
  frontendLog(`📥 llm-profiles-updated: requesting daemon model catalog for ${machineId}`, 'debug');
  publishAppEvent('norvo:llm-profiles-updated', { machineId });
}

export function dispatchScheduledTasksUpdatedPayload(payload: unknown): void {
  const { action, taskId, sessionId, machineId, updatedAt } = isJsonObject(payload) ? payload : {};
  publishAppEvent('norvo:scheduled-tasks-updated', {
    action: textOrNull(action),
    taskId: textOrNull(taskId),
    sessionId: textOrNull(sessionId),
    machineId: textOrNull(machineId),
    updatedAt: numberOr(updatedAt, Date.now()),
  });
}

/** Conversations bear the name of their persona. Machines may give their personas the same ids. */
export function applyAgentProfileNameUpdate(
  sync: Pick<SyncMembers, 'applySessions'>,
  payload: unknown,
  sourceMachineId?: string,
): void {
  const news = isJsonObject(payload) ? payload : {};
  const profileId = textOrNull(news.profileId)?.trim();
  const name = textOrNull(news.name)?.trim();
  if (!profileId || !name) return;
  const renamed = [...storage.getState().sessions.values()].flatMap((session) => {
    const { metadata } = session;
    const isNamed = metadata && getThreadOwnerProfileId(session) === profileId;
    if (!isNamed || isOfAnotherMachine(metadata.machineId, sourceMachineId)) return [];
    return { ...session, metadata: { ...metadata, name } };
  });
  if (renamed.length > 0) sync.applySessions(renamed);
}

/** What a daemon asks of this client itself: so far its record of calls, for a diagnosis. */
export async function dispatchDaemonPushEvent(push: { channel: string; payload: unknown }): Promise<void> {
  if (push.channel !== 'diag-pull-client-ring') return;
  await handleDiagPullClientRing(push.payload, apiSocket.callTypedRpc, storage.getState().localMachineId);
}

function textOrNull(value: unknown): string | null {
  return typeof value === 'string' ? value : null;
}
