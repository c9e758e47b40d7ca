/**
 * The store's mirrors of the stored settings, profile and usage. Each change is saved before it is shown, and merged into
 * the stored record, since another tab of the browser may have written to it.
 */
import { plainDataEqual } from '@/utils/plainDataEqual';
import { applySettings } from '../settings/accountSettings';
import { upsertLocalProxyUsageRecord } from '../settings/localProxyUsage';
import { applyLocalSettings } from '../settings/localSettings';
import {
  keepChosenMachine,
  loadLocalProxyUsage,
  loadLocalSettings,
  loadSettings,
  saveLocalProxyUsage,
  saveLocalSettings,
  saveProfile,
  saveSettings,
  watchLocalSettings,
} from '../settings/persistence';
import type { SettingsActions, StorageGet, StorageSet } from './actionTypes';

export function createSettingsActions(set: StorageSet, get: StorageGet): SettingsActions {
  watchLocalSettings(() => {
    const { localSettings: current } = get();
    // Each window keeps the machine that it shows, and its layout.
    const { selectedMachineIdFilter, desktopSidebar, remoteBrowserViewerWidth } = current;
    const ownOfWindow = { selectedMachineIdFilter, desktopSidebar, remoteBrowserViewerWidth };
    const localSettings = { ...loadLocalSettings(), ...ownOfWindow };
    if (!plainDataEqual(localSettings, current)) set({ localSettings });
  });

  return {
    applySettingsLocal: (change) => {
      const { settings: stored, version } = loadSettings();
      saveSettings(applySettings(stored, change), version ?? 0);
      set({ settings: applySettings(get().settings, change) });
    },

    applySettings: (settings, version) => {
      const { settingsVersion: current } = get();
      if (current !== null && current >= version) return;
      saveSettings(settings, version);
      set({ settings, settingsVersion: version });
    },

    applyLocalSettings: (change) => {
      saveLocalSettings(applyLocalSettings(loadLocalSettings(), change));
      if (change.selectedMachineIdFilter !== undefined) keepChosenMachine(change.selectedMachineIdFilter);
      set({ localSettings: applyLocalSettings(get().localSettings, change) });
    },

    applyLocalProxyUsage: (record) => {
      saveLocalProxyUsage(upsertLocalProxyUsageRecord(loadLocalProxyUsage(), record));
      set({ localProxyUsage: upsertLocalProxyUsageRecord(get().localProxyUsage, record) });
    },

    applyProfile: (profile) => {
      saveProfile(profile);
      set({ profile });
    },
  };
}
