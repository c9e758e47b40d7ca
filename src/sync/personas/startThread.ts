/*
 * Finds a thread for a persona to work in, using the personas and sessions in the stores as they
 * are at the call. The machine is asked for a new thread only when no empty one fits.
 */
import { t } from '@/text';
import { refusalOf } from '@/utils/refusalOf';
import { machineWobbaTaskCreate } from '../ops/wobbas';
import { findReusableEmptyThread } from '../session/reusableThread';
import { storage } from '../store/storage';
import { lineageWobbaOf, wobbaOfConversation } from './wobbaLookup';
import { useWobbaStore } from './wobbaStore';

/** Resolves to the empty thread that the persona already has in this folder, or to a new one. */
export async function startThread(machineId: string, wobbaId: string, projectDir: string): Promise<string> {
  const { wobbas, threadsByWobba } = useWobbaStore.getState();
  const { sessions } = storage.getState();
  // The persona's main conversations are ruled out first, then the lineage must lead to this very
  // persona.
  const isOwnThread = (id: string) =>
    !wobbaOfConversation(id, wobbas) && lineageWobbaOf(id, wobbas, threadsByWobba, sessions)?.id === wobbaId;
  const empty = findReusableEmptyThread({ machineId, workdir: projectDir, isWanted: isOwnThread });
  if (empty) return empty.id;
  const answer = await machineWobbaTaskCreate(machineId, { wobbaId, projectDir });
  // An answer without a thread id is a failure; the machine's own refusal is preferred to the
  // general message.
  if (!answer.threadId) throw refusalOf(answer) ?? new Error(t('loadError.actionHint'));
  return answer.threadId;
}
