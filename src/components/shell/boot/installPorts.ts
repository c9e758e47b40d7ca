/**
 * Connects every port to the module that serves it. The start runs this before anything can call a port, so no event
 * depends on a module having been loaded by somebody else.
 *
 * This file is in the first load: reach a feature through `lazyModule`, never by a static import. An event goes through
 * `whenLoaded`; a question, or clearing what only a loaded module can hold, goes through `loaded`.
 */
import { type AuthPorts, installAuthPorts } from '@/auth/authPorts';
import { MANAGED_LLM_KEY_FAMILIES } from '@/config/buildVariant';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { reloadApp } from '@/platform/reloadApp';
import { platformName } from '@/platform/runningApp';
import { clearFileCache } from '@/sync/cache/fileCacheStore';
import { forgetKeptComposers } from '@/sync/cache/keptComposers';
import { type FeaturePorts, installFeaturePorts } from '@/sync/engine/featurePorts';
import { engine, syncCreate } from '@/sync/engine/lazySync';
import type { Settings } from '@/sync/settings/accountSettings';
import { loadPendingSettings, savePendingSettings } from '@/sync/settings/persistence';
import { type EnginePort, installEnginePort } from '@/sync/store/enginePort';
import { storage } from '@/sync/store/storage';
import { installThemeSettingsWriter } from '@/theme/themeStore';
import { firstScreen } from '@/utils/firstScreen';
import { lazyModule } from '@/utils/lazyModule';

const unsentWork = lazyModule(
  'the question about unsent work',
  () => import('@/components/account/confirmLogout'),
);
const projectPrompts = lazyModule(
  'the project prompts',
  () => import('@/components/conversation/prompts/projectPromptTruncated'),
);
const managedKeys = lazyModule('the managed model keys', () => import('@/sync/api/managedModelKeys'));
const notifications = lazyModule('the notifications', () => import('@/companion/endNotifications'));
const browserPanes = lazyModule('the browser panes', () => import('@/sync/browserPane/paneSync'));
const browserPaneEvents = lazyModule(
  'the events of the browser panes',
  () => import('../syncs/browserPaneEvents'),
);
const incomingCalls = lazyModule('incoming calls', () => import('@/live/incomingCalls'));
const dictation = lazyModule('dictation', () => import('@/realtime/RealtimeSession'));
const gitStatus = lazyModule('the git status', async () => {
  await firstScreen();
  return import('@/sync/git/gitStatusSync');
});

// With `satisfies`, a port that is missing here fails the type check.
export function installPorts(): void {
  installAuthPorts({
    syncCreate,
    // An engine that loads later starts with the credentials of that moment.
    syncSetLocalModeCredentials: (credentials) => engine.loaded()?.syncSetLocalModeCredentials(credentials),
    clearFileCache: async () => {
      await forgetKeptComposers();
      await clearFileCache();
    },
    endNotifications: async () => {
      // Browsers receive no notifications.
      if (platformName() !== 'web') await (await notifications.load()).endNotifications();
    },
    reloadApp,
    prefetchManagedLlmKeys: async () => {
      if (MANAGED_LLM_KEY_FAMILIES.length === 0) return;
      await (await managedKeys.load()).prefetchManagedLlmKeys(MANAGED_LLM_KEY_FAMILIES);
    },
    clearManagedLlmKeys: async () => (await managedKeys.load()).clearManagedLlmKeys(),
    confirmReplacedAccount: async () => (await unsentWork.load()).confirmReplacedAccount(),
  } satisfies AuthPorts);

  installEnginePort({
    applySettings,
    assumeUsers: async (userIds) => (await engine.load()).sync.assumeUsers(userIds),
    ensureLocalMachineId: () => {
      // Without a daemon there is no local machine, and a signed-out screen must not load the engine for
      // nothing.
      if (hasLocalDaemon()) engine.whenLoaded(({ ensureLocalMachineId }) => void ensureLocalMachineId());
    },
    clearToolGroupDetailsForSession: (sessionId) => engine.loaded()?.toolGroupDetails.clearSession(sessionId),
    refreshSessions: () => engine.whenLoaded(({ sync }) => sync.sessionsSync.invalidate()),
    settlePushedSession: (pushed) => engine.whenLoaded(({ sync }) => void sync.settlePushedSession(pushed)),
    invalidatePendingQueue: (sessionId) =>
      engine.whenLoaded(({ sync }) => sync.invalidatePendingQueue(sessionId)),
    getCurrentRealtimeSessionId: () => storage.getState().realtimeSessionId,
    sendVoiceText: (text) =>
      dictation.whenLoaded(({ getVoiceSession }) => getVoiceSession()?.sendTextMessage?.(text)),
  } satisfies EnginePort);

  installFeaturePorts({
    followGitStatus: (sessionId) =>
      gitStatus.whenLoaded(({ gitStatusSync }) => gitStatusSync.getSync(sessionId).invalidate()),
    invalidateGitStatus: (sessionId) => gitStatus.loaded()?.gitStatusSync.invalidate(sessionId),
    clearGitStatus: (sessionId) => gitStatus.loaded()?.gitStatusSync.stop(sessionId),
    emitLiveCallFrame: (frame) =>
      incomingCalls.whenLoaded(({ emitLiveCallFrame }) => emitLiveCallFrame(frame)),
    ingestRelayedPaneReadModel: (...report) =>
      browserPanes.whenLoaded(({ ingestRelayedPaneReadModel }) => ingestRelayedPaneReadModel(...report)),
    registerBrowserPaneListeners: (bridge) =>
      browserPaneEvents.whenLoaded(({ listenToBrowserPanes }) => void listenToBrowserPanes(bridge)),
    handleProjectPromptTruncated: async (notice) =>
      (await projectPrompts.load()).handleProjectPromptTruncated(notice),
  } satisfies FeaturePorts);

  installThemeSettingsWriter((change) => storage.getState().applyLocalSettings(change));
}

/**
 * If the engine hasn't loaded yet, the change is applied and stored at once, so that closing the window
 * doesn't lose it.
 */
function applySettings(change: Partial<Settings>): void {
  if (!engine.loaded()) {
    storage.getState().applySettingsLocal(change);
    savePendingSettings({ ...loadPendingSettings(), ...change });
  }
  engine.whenLoaded(({ sync }) => sync.applySettings(change));
}
