/** Creates the kind of conversation that the user has chosen. */

import { machineCreateThread } from '@/sync/ops/sessionSpawn';
import { findReusableEmptyThread } from '@/sync/session/reusableThread';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { CHAT_WORKDIR } from '@/utils/chatWorkdir';
import { quickCreateSession } from './quickCreateSession';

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
  if (!thread) throw new Error(t('loadError.actionHint'));
  storage.getState().applySessions([thread]);
  return thread.id;
}

/** Resolves with null if the user cancels. */
export async function createWithGoal(
  objective: string,
  machineId: string | undefined,
  modelId: string | undefined,
): Promise<string | null> {
  const result = await quickCreateSession({
    vendor: 'norvo',
    machineId,
    modelId,
    initialGoal: { objective },
  });
  if (result.ok) return result.sessionId;
  if (result.cancelled) return null;
  throw new Error(result.error);
}
