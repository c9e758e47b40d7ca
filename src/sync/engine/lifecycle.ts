/**
 * Starts the engine, either for an account on the server or with the local daemon alone, and refreshes everything after the
 * app was in the background or had no connection.
 */
import type { AuthCredentials } from '@/auth/credentials';
import { holdPresenceUntilResync, setPresenceTransportConnected } from '@/sync/machines/machinePresence';
import { captureAccount } from '@/sync/server/captureAccount';
import { initializeTracking, setAnalyticsOptOut } from '@/track/tracking';
import { frontendLog } from '@/utils/tauri';
import { idleTask } from '@/utils/whenIdle';
import { apiSocket } from '../apiSocket';
import { configureMobileCacheScope } from '../cache/cacheScope';
import { configureFileCacheScope } from '../cache/fileCacheStore';
import { notifyAttachmentTransportRecovered } from '../files/attachmentReads';
import { machineListSessions } from '../ops/sessionLists';
import { getServerUrl } from '../server/serverConfig';
import { profileDefaults } from '../settings/profile';
import { fetchDaemonHello } from '../socket/daemonHello';
import type { PushHandler } from '../socket/socketEvents';
import { storage } from '../store/storage';
import { wireSessionInterest } from '../transcriptLoader/sessionInterest';
import type { FirstLoads } from './firstLoads';
import type { InvalidateSync } from './invalidateSync';
import { fetchMachineSnapshot } from './machineSnapshot';
import { loadLocalMachine } from './machinesRefresh';
import type { SyncContext } from './syncContext';
import type { RefreshLoops, SyncMembers } from './syncMembers';

const MACHINES_EVERY_MS = 30_000;
/** A fresh sign-in shows the account's own settings and name, unless they take longer. */
const SIGN_IN_WAIT_MS = 8_000;

type Sync = SyncContext &
  FirstLoads &
  Pick<
    SyncMembers,
    | keyof RefreshLoops
    | 'refreshOpenSessionMessages'
    | 'refreshOpenSessionQueues'
    | 'transcriptCursor'
    | 'transcriptScopes'
  > & {
    settingsSync: InvalidateSync;
    profileSync: InvalidateSync;
    showSessionLists(): void;
    noteMachineLinkRecovered(): void;
    /** The handlers of what the server pushes, by the name of the event. */
    pushHandlers: Readonly<Record<string, PushHandler>>;
  };

export function createLifecycle(sync: Sync) {
  let mode: 'none' | 'cloud' | 'local' = 'none';
  let isSubscribed = false;

  /** Shows the cached data and begins to refresh it. Runs again for another account. */
  function startCloudSync(credentials: AuthCredentials): void {
    mode = 'cloud';
    sync.transcriptScopes.invalidate();
    configureMobileCacheScope(getServerUrl(), credentials.userId);
    configureFileCacheScope(getServerUrl(), credentials.userId);
    sync.setCredentials(credentials);
    noteAccountId(credentials.userId);
    subscribeToUpdates();
    openSocket(credentials);

    frontendLog('🔄 #init: Invalidating all syncs');
    sync.showSessionLists();
    sync.awaitFirstLoads();
    sync.sessionsSync.invalidate();
    sync.settingsSync.invalidate();
    sync.profileSync.invalidate();
    sync.machinesSync.invalidate();
    void startTracking();
    // Browsers send a few requests at a time: those for the first screen go before the rest.
    idleTask(() => {
      sync.pushTokenSync.invalidate();
      sync.nativeUpdateSync.invalidate();
      sync.friendsSync.invalidate();
      sync.friendRequestsSync.invalidate();
      sync.feedSync.invalidate();
      sync.todosSync.invalidate();
      sync.uiSlotsSync.invalidate();
      frontendLog('🔄 #init: All syncs invalidated');
    });
  }

  /** Otherwise the arrival of the profile would look like another account, and end all that has begun since the start. */
  function noteAccountId(id: string): void {
    const { profile, applyProfile } = storage.getState();
    if (id && profile.id !== id) applyProfile({ ...profileDefaults, id });
  }

  /** The opt-out is an account setting, so a device that has none of the server's settings yet waits for them. */
  async function startTracking(): Promise<void> {
    const isSameAccount = captureAccount();
    if (!storage.getState().settingsVersion) await sync.settingsSync.awaitQueue();
    if (!isSameAccount()) return;
    setAnalyticsOptOut(storage.getState().settings.analyticsOptOut);
    initializeTracking(sync.encryption.anonID);
  }

  async function startFreshSignIn(credentials: AuthCredentials): Promise<void> {
    startCloudSync(credentials);
    await sync.settingsSync.awaitQueue(SIGN_IN_WAIT_MS);
    await sync.profileSync.awaitQueue(SIGN_IN_WAIT_MS);
  }

  /** Runs once, and not after a start with the server: a user who has signed in stays with it. */
  async function startLocalSync(credentials: AuthCredentials | null): Promise<void> {
    if (mode !== 'none') return;
    mode = 'local';
    setLocalModeCredentials(credentials);
    wireSessionInterest();
    frontendLog('🏠 initializeLocalMode: starting');
    const machine = await loadLocalMachine();
    const { sessions: rowsAtRequestStart } = storage.getState();
    const sessions = machine ? await machineListSessions(machine.id) : [];
    const { applyMachines, applyReady, applySessions } = storage.getState();
    applyMachines(machine ? [machine] : [], true);
    applySessions(sessions, rowsAtRequestStart);
    applyReady();
    if (machine) {
      void fetchDaemonHello(machine.id);
      // A full disk, or an agent that drives the desktop, may be older than this window.
      void fetchMachineSnapshot(machine.id);
    }
    frontendLog(
      `🏠 initializeLocalMode: ready with ${machine ? 1 : 0} machines and ${sessions.length} sessions`,
    );
  }

  function setLocalModeCredentials(credentials: AuthCredentials | null): void {
    const isSameAccount = captureAccount();
    if (credentials) sync.setCredentials(credentials);
    // A renewed token must not cancel running loads, since nothing would start them again.
    if (!credentials || !isSameAccount()) sync.transcriptScopes.invalidate();
    if (mode === 'cloud') openSocket(credentials);
  }

  function subscribeToUpdates(): void {
    if (isSubscribed) return;
    isSubscribed = true;
    for (const [event, handle] of Object.entries(sync.pushHandlers)) apiSocket.onMessage(event, handle);
    apiSocket.onStatusChange((status) => {
      storage.getState().setSocketStatus(status);
      setPresenceTransportConnected(status === 'connected');
    });
    apiSocket.onReconnected(catchUpAfterConnection);
    wireSessionInterest();
    setInterval(() => sync.machinesSync.invalidate(), MACHINES_EVERY_MS);
  }

  function catchUpAfterConnection(): void {
    frontendLog('🔌 Socket reconnected', 'debug');
    sync.noteMachineLinkRecovered();
    sync.transcriptCursor.transportRecovered();
    // The start loads them itself.
    if (storage.getState().todosLoaded) sync.todosSync.invalidate();
    refreshWhatWasMissed();
    notifyAttachmentTransportRecovered();
  }

  function onAppBecameActive(): void {
    holdPresenceUntilResync();
    sync.noteMachineLinkRecovered();
    sync.profileSync.invalidate();
    sync.pushTokenSync.invalidate();
    sync.nativeUpdateSync.invalidate();
    sync.todosSync.invalidate();
    sync.uiSlotsSync.invalidate();
    // The reconnection under way will refresh the rest.
    if (apiSocket.reconnectCatchUpPending()) return;
    refreshWhatWasMissed();
    sync.refreshOpenSessionMessages('app-active');
    sync.refreshOpenSessionQueues();
  }

  function refreshWhatWasMissed(): void {
    sync.machinesSync.invalidate();
    sync.sessionsSync.invalidate();
    sync.friendsSync.invalidate();
    sync.friendRequestsSync.invalidate();
    sync.feedSync.invalidate();
  }

  return { startCloudSync, startFreshSignIn, startLocalSync, setLocalModeCredentials, onAppBecameActive };
}

/** Without a token the socket stays closed, even if a connection is requested later. */
function openSocket(credentials: AuthCredentials | null): void {
  apiSocket.initialize({ endpoint: getServerUrl(), token: credentials?.accessToken ?? '' });
}
