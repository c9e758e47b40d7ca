import { notePlace } from '@/components/navigation/notePlace';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { machineGetSession } from '@/sync/ops/sessionLists';
import { storage } from '@/sync/store/storage';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';

/**
 * Lists don't include most runs, so the conversation is loaded first. If that fails, the conversation's page
 * explains why.
 */
export async function openRunConversation(machineId: string, sessionId: string): Promise<void> {
  const isHere = notePlace();
  try {
    if (!storage.getState().sessions.get(sessionId)?.metadata?.machineId) {
      const session = await machineGetSession(machineId, sessionId);
      if (session) storage.getState().applySessions([session]);
    }
  } catch (error) {
    frontendLog(`[scheduled tasks] a run's conversation did not load: ${errorText(error)}`, 'warn');
  }
  if (isHere()) openConversation(sessionId, { machineId });
}
