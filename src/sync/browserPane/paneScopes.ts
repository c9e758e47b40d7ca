/** Who decides about the pane of a conversation: the machine it runs on, for the signed-in account. */
import { rememberEach } from '@/utils/remember';
import type { Profile } from '../settings/profile';
import { storage } from '../store/storage';
import type { StorageState } from '../store/types';

/** What the decision depends on. */
export type PaneOwners = Pick<StorageState, 'profile' | 'localMachineId' | 'sessions'>;

/** Each refresh brings a new object with the same account in it. */
const textOfProfile = rememberEach((profile: Profile) => JSON.stringify(profile));

/** The owner scopes whose host has reported its panes. Reports from elsewhere wait until then. */
export const paneReadyScopes = new Set<string>();

/** Empty while the conversation belongs to no machine, null when it is unknown. */
export function sessionAuthority(sessionId: string): string | null {
  const session = storage.getState().sessions.get(sessionId);
  return session ? (session.metadata?.machineId ?? '') : null;
}

/** The desktop host beside the app knows only the panes of its own computer. */
export function isPaneOnOtherMachine(sessionId: string): boolean {
  const owner = sessionAuthority(sessionId);
  const { localMachineId } = storage.getState();
  return !!owner && !!localMachineId && owner !== localMachineId;
}

/** The same for all conversations of one machine. */
export function paneOwnerScope(sessionId: string): string {
  return JSON.stringify([textOfProfile(storage.getState().profile), sessionAuthority(sessionId)]);
}

export function isPaneAuthorityReady(sessionId: string): boolean {
  return paneReadyScopes.has(paneOwnerScope(sessionId));
}

export function markPaneAuthorityReady(sessionId: string): void {
  paneReadyScopes.add(paneOwnerScope(sessionId));
}

/**
 * False after a change of the account or of this computer, or when a conversation has moved to another machine. New
 * conversations change nothing for those that are there. It runs at every change of the store, so it builds no
 * strings.
 */
export function isSamePaneAuthority(before: PaneOwners, now: PaneOwners): boolean {
  if (before.localMachineId !== now.localMachineId) return false;
  if (textOfProfile(before.profile) !== textOfProfile(now.profile)) return false;
  if (before.sessions === now.sessions) return true;
  for (const [sessionId, session] of now.sessions) {
    const known = before.sessions.get(sessionId);
    const machineId = known !== session && known?.metadata?.machineId;
    if (machineId && machineId !== session.metadata?.machineId) return false;
  }
  return true;
}
