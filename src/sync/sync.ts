/**
 * The sync engine keeps the session store filled, from the server and from the machines' daemons, and carries the
 * user's messages to their agents. This module puts its parts together; each has a module of its own.
 */
import type { AuthCredentials } from '@/auth/credentials';
import { isTauri } from '@/utils/tauri';
import { createAccountRefresh } from './engine/accountRefresh';
import { composeParts } from './engine/composeParts';
import { watchDisplayChanges } from './engine/displayPersistence';
import { createFirstLoads } from './engine/firstLoads';
import { watchIdentity } from './engine/identityWatch';
import { createLifecycle } from './engine/lifecycle';
import { createLiveUpdates } from './engine/liveUpdates';
import { SyncLocalEventBridge } from './engine/localEventBridge';
import { watchMachineReturns } from './engine/machineReturnWatch';
import { createMachinesRefresh } from './engine/machinesRefresh';
import { createPushedSessionCheck } from './engine/pushedSessionCheck';
import { createSessionListRefresh } from './engine/sessionListRefresh';
import { createSettingsRefresh } from './engine/settingsRefresh';
import { watchSettledSessions } from './engine/settleRefresh';
import { createSyncContext } from './engine/syncContext';
import type { SyncMembers } from './engine/syncMembers';
import { createTodoRefresh } from './engine/todoRefresh';
import { createOutbox } from './outbox/outbox';
import { ToolGroupDetailCache } from './transcriptLoader/toolGroupDetailCache';
import { createTranscriptLoading } from './transcriptLoader/transcriptLoading';

const composed = composeParts((whole: SyncMembers) => {
  const context = { ...createSyncContext(), ...createFirstLoads() };
  const parts = {
    ...context,
    ...createSettingsRefresh(context),
    ...createAccountRefresh(context),
    ...createTodoRefresh(context),
    ...createMachinesRefresh(context, whole),
    ...createSessionListRefresh(context, whole),
    ...createPushedSessionCheck(whole),
    ...createTranscriptLoading(whole),
    ...createOutbox(whole),
    ...createLiveUpdates(whole),
  };
  return { ...parts, ...createLifecycle(parts) };
});

/** The linter can't see through `composeParts`: it notices a floating promise only from the types that are named here. */
export type Sync = SyncMembers & ReturnType<typeof createOutbox> & typeof composed;

export const sync: Sync = composed;

watchIdentity(sync);
sync.attachTranscripts();
watchSettledSessions(sync.reloadSessionMessages);
watchDisplayChanges();
watchMachineReturns(sync);
new SyncLocalEventBridge(sync).register(isTauri());

/** The full rows of opened tool groups. */
export const toolGroupDetails = new ToolGroupDetailCache(sync.loadSessionMessageDetails);

export { ensureLocalMachineId } from './localMachineId';

/** Starts after a fresh sign-in. Resolves when the account's settings and profile are loaded, or take too long. */
export function syncCreate(credentials: AuthCredentials): Promise<void> {
  return sync.startFreshSignIn(credentials);
}

/** Starts with the credentials that the device has stored. */
export async function syncRestore(credentials: AuthCredentials): Promise<void> {
  sync.startCloudSync(credentials);
}

/** Starts with only the daemon beside the app. Resolves when its machine and sessions are loaded. */
export function syncInitLocalMode(credentials: AuthCredentials | null): Promise<void> {
  return sync.startLocalSync(credentials);
}

/** Sets renewed credentials; null when the sign-in has ended. */
export function syncSetLocalModeCredentials(credentials: AuthCredentials | null): void {
  sync.setLocalModeCredentials(credentials);
}
