import { storage } from '../store/storage';
import { machinePresenceSessionEffect } from './liveChangeRules';
import type { SyncMembers } from './syncMembers';

/**
 * Brings a machine's sessions in line after it went away or came back.
 * @param wasActive undefined for a machine that was unknown
 */
export function applyMachinePresence(
  sync: Pick<SyncMembers, 'refreshSessionsOfReturned'>,
  machineId: string,
  active: boolean,
  wasActive: boolean | undefined,
): void {
  const { sessions, localMachineId, applySessions } = storage.getState();
  const effect = machinePresenceSessionEffect(sessions.values(), machineId, active, {
    localMachineId,
    wasActive,
  });
  if (effect.kind === 'mark-offline') applySessions(effect.sessions);
  if (effect.kind === 'refetch-snapshot') sync.refreshSessionsOfReturned(machineId);
}
