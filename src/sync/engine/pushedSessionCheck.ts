/** Asks a machine for a session of which it has pushed a row with a lower version than the current one. */
import { captureAccount } from '@/sync/server/captureAccount';
import { errorText } from '@/utils/errorText';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { frontendLog } from '@/utils/tauri';
import { machineGetSession } from '../ops/sessionLists';
import { storage } from '../store/storage';
import type { IncomingSession } from '../store/types';
import type { SyncMembers } from './syncMembers';

export function createPushedSessionCheck(sync: Pick<SyncMembers, 'refreshSessionsOfReturned'>) {
  const requests = new InflightDedupe<void>();

  async function readSession(sessionId: string): Promise<void> {
    const { sessions: rowsAtRequestStart } = storage.getState();
    const machineId = rowsAtRequestStart.get(sessionId)?.metadata?.machineId;
    if (!machineId) return;
    const isSameAccount = captureAccount();
    try {
      const row = await machineGetSession(machineId, sessionId);
      const { sessions, applySessions } = storage.getState();
      const current = sessions.get(sessionId);
      if (!row || !current || !isSameAccount()) return;
      // A single session may lack what lists add to it.
      const { metadata, metadataVersion, agentState, agentStateVersion } = row;
      applySessions(
        [{ ...current, metadata, metadataVersion, agentState, agentStateVersion }],
        rowsAtRequestStart,
      );
    } catch (error) {
      frontendLog(`📡 ${sessionId} could not be read: ${errorText(error)}`, 'warn');
      if (isSameAccount()) sync.refreshSessionsOfReturned(machineId);
    }
  }

  return {
    settlePushedSession: async (pushed: IncomingSession): Promise<void> => {
      const { id } = pushed;
      const read = () => requests.run(id, () => readSession(id));
      const wasRunning = requests.has(id);
      await read();
      // The machine may have answered the running request just before it made this row.
      if (wasRunning && isNewerThanCurrent(pushed)) await read();
    },
  };
}

function isNewerThanCurrent({ id, metadataVersion, agentStateVersion }: IncomingSession): boolean {
  const current = storage.getState().sessions.get(id);
  return (
    !!current &&
    ((metadataVersion ?? 0) > current.metadataVersion || (agentStateVersion ?? 0) > current.agentStateVersion)
  );
}
