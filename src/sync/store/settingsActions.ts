/** The store's mirrors of the stored settings, profile and usage. Each change is saved before it is shown. */

import { applySettings } from '../settings/accountSettings';
import { upsertLocalProxyUsageRecord } from '../settings/localProxyUsage';
import { applyLocalSettings } from '../settings/localSettings';
import {
  loadLocalSettings,
  saveLocalProxyUsage,
  saveLocalSettings,
  saveProfile,
  saveSettings,
} from '../settings/persistence';
import type { SettingsActions, StorageGet, StorageSet } from './actionTypes';

export function createSettingsActions(set: StorageSet, get: StorageGet): SettingsActions {
  return {
    applySettingsLocal: (change) => {
      const { settings: held, settingsVersion } = get();
      const settings = applySettings(held, change);
      saveSettings(settings, settingsVersion ?? 0);
      set({ settings });
    },

    applySettings: (settings, version) => {
      const { settingsVersion: held } = get();
      if (held !== null && held >= version) return;
      saveSettings(settings, version);
      set({ settings, settingsVersion: version });
    },

    applyLocalSettings: (change) => {
      // The other settings stay as they are stored: another tab of the browser may have written them.
      saveLocalSettings(applyLocalSettings(loadLocalSettings(), change));
      set({ localSettings: applyLocalSettings(get().localSettings, change) });
    },

    applyLocalProxyUsage: (record) => {
      const localProxyUsage = upsertLocalProxyUsageRecord(get().localProxyUsage, record);
      saveLocalProxyUsage(localProxyUsage);
      set({ localProxyUsage });
    },

    applyProfile: (profile) => {
      saveProfile(profile);
      set({ profile });
    },
  };
}
