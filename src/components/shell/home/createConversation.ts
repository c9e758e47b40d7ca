/** Creates the kind of conversation that the user has chosen. */

import { machineCreateThread } from '@/sync/ops/sessionSpawn';
import { startThread } from '@/sync/personas/startThread';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { findReusableEmptyThread } from '@/sync/session/reusableThread';
import { MachineOfflineError } from '@/sync/socket/machineOffline';
import { isMachineKnownOffline } from '@/sync/socket/sessionMachine';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { CHAT_WORKDIR } from '@/utils/chatWorkdir';
import { quickCreateSession } from './quickCreateSession';

export { confirmDisk } from './quickCreateSession';

/** The empty conversation that the folder already has, or a new one. */
export async function createPlain(
  machineId: string | undefined,
  agent: string,
  modelId: string | undefined,
): Promise<string> {
  if (!machineId) throw new Error(t('thread.noMachine'));
  const place = { machineId, workdir: CHAT_WORKDIR };
  storage.getState().upsertThreadProject(place);
  // An existing empty conversation may use another model.
  const empty = modelId ? null : findReusableEmptyThread(place);
  if (empty) return empty.id;
  const thread = await machineCreateThread(machineId, { agent, workdir: CHAT_WORKDIR, modelId });
  if (!thread) {
    // The user's own connection may be fine.
    throw isMachineKnownOffline(machineId)
      ? new MachineOfflineError(machineId, null)
      : new Error(t('loadError.actionHint'));
  }
  storage.getState().applySessions([thread]);
  return thread.id;
}

/** A thread of the persona, in the folder in which it works itself. */
export function createThreadOf(
  { id, workdir, mainThreadId }: WobbaRecord,
  machineId: string,
): Promise<string> {
  const { sessions } = storage.getState();
  return startThread(machineId, id, workdir || sessions.get(mainThreadId)?.metadata?.path || CHAT_WORKDIR);
}

/** `confirmDisk` must have asked before the goal was typed. */
export async function createWithGoal(
  objective: string,
  machineId: string | undefined,
  modelId: string | undefined,
): Promise<string> {
  const result = await quickCreateSession({
    vendor: 'norvo',
    machineId,
    modelId,
    initialGoal: { objective },
    isDiskConfirmed: true,
  });
  if (result.ok) return result.sessionId;
  throw new Error(result.error);
}
