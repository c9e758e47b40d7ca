import { createPushedDuring } from '../api/pushedDuring';
import { storage } from '../store/storage';
import type { Machine } from '../store/types';
import { machinePresenceSessionEffect } from './liveChangeRules';
import type { SyncMembers } from './syncMembers';

/** What the server pushes while the list of machines loads. The list may show them as they were before. */
export const presencePushed = createPushedDuring<Pick<Machine, 'id' | 'active' | 'activeAt'>>();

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
