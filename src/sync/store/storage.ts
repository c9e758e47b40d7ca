/** The app-wide store of sessions, machines, transcripts, settings and status. It is made before the first screen is drawn. */
import { create, type StoreApi } from 'zustand';
import {
  loadCachedThreadProjects,
  loadLocalProxyUsage,
  loadProfile,
  loadSettings,
  loadWindowSettings,
} from '../settings/persistence';
import type { LiveStreamState } from '../transcript/live/liveStream';
import type { Storage } from './actionTypes';
import { createLiveStreamActions } from './liveStreamActions';
import { createMachineActions } from './machineActions';
import { createOutboxActions } from './outboxActions';
import { createProjectActions } from './projectActions';
import { createSessionActions } from './sessionActions';
import { createSettingsActions } from './settingsActions';
import { createSocialActions } from './socialActions';
import { createStatusActions } from './statusActions';
import { createTranscriptActions } from './transcriptActions';
import type { StorageState } from './types';

export function createStorage() {
  return create<Storage>()((set, get) => ({
    ...createState(),
    ...createSessionActions(set, get),
    ...createTranscriptActions(set, get),
    ...createLiveStreamActions(set, get),
    ...createOutboxActions(set, get),
    ...createMachineActions(set, get),
    ...createSettingsActions(set, get),
    ...createSocialActions(set, get),
    ...createProjectActions(set, get),
    ...createStatusActions(set, get),
  }));
}

/** The store as components read it. */
export const useStorage = createStorage();

/**
 * The same store for all other code. Its type is no hook on purpose: the React compiler knows a hook by its name alone, and
 * would skip `storage(select)` at the next render.
 */
export const storage: StoreApi<Storage> = useStorage;

/** For code outside components. */
export function getSessionLiveStream(sessionId: string): LiveStreamState | null {
  return storage.getState().sessionLiveStream.get(sessionId) ?? null;
}

function createState(): StorageState {
  const { settings, version } = loadSettings();
  return {
    settings,
    settingsVersion: version,
    localSettings: loadWindowSettings(),
    localProxyUsage: loadLocalProxyUsage(),
    profile: loadProfile(),
    cachedThreadProjects: loadCachedThreadProjects(),

    sessions: new Map(),
    sessionMessages: new Map(),
    sessionArtifacts: new Map(),
    sessionArtifactCalls: new Map(),
    sessionLiveStream: new Map(),
    sessionLiveStreamInterrupted: new Map(),
    liveStreamGeneration: new Map(),
    sessionSubmissions: new Map(),
    projectGitStatus: new Map(),

    machines: new Map(),
    machineSnapshots: new Map(),
    vendorQuota: new Map(),
    daemonInfoByMachine: new Map(),
    localMachineId: null,

    accountFeatures: null,
    friends: new Map(),
    users: new Map(),
    feedItems: [],
    feedHead: null,
    feedTail: null,
    feedHasMore: false,
    feedLoaded: false,
    friendsLoaded: false,
    todoState: null,
    todosLoaded: false,

    realtimeStatus: 'disconnected',
    realtimeMode: 'idle',
    realtimeSessionId: null,
    realtimeVoiceLevel: 0,
    socketStatus: 'disconnected',
    socketLastConnectedAt: null,
    socketLastDisconnectedAt: null,

    isDataReady: false,
    sessionsSyncing: false,
    nativeUpdateStatus: null,
    showDesktopUpdateModal: false,
    desktopUpdateStatus: null,
  };
}
