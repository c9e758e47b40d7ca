/*
 * Checks what the store reads from the device when it is created, and that its local settings
 * reach the device again. The first test creates a store of its own after the key-value store was
 * cleared. The second works on the shared store together with the theme store, as both save into
 * the same local settings.
 */
import { beforeEach, expect, test } from 'vitest';
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import { darkTheme } from '@/theme/darkTheme';
import { lightTheme } from '@/theme/lightTheme';
import { configureStyleRuntime } from '@/theme/styleRuntime';
import { useThemeStore } from '@/theme/themeStore';
import { settingsDefaults } from '../settings/accountSettings';
import { localSettingsDefaults } from '../settings/localSettings';
import { loadLocalSettings } from '../settings/persistence';
import { profileDefaults } from '../settings/profile';
import { createStorage, storage } from './storage';

// This clears the device's storage and not the shared `storage`, which read its start values when
// its module was loaded.
beforeEach(() => defaultKeyValueStore.clearAll());

test('without anything readable on the device the store starts with the defaults', () => {
  // The JSON breaks off, so the settings can't be parsed and the defaults must take their place.
  defaultKeyValueStore.set('settings', '{"settings":');
  expect(createStorage().getState()).toMatchObject({
    settings: settingsDefaults,
    settingsVersion: null,
    localSettings: localSettingsDefaults,
    profile: profileDefaults,
    cachedThreadProjects: [],
  });
});

test('the theme and the other local settings are saved without losing each other', () => {
  configureStyleRuntime({ light: lightTheme, dark: darkTheme }, 'light');
  storage.getState().applyLocalSettings({ debugMode: true });
  // The theme is written between two other changes. If the later one saved a copy of the settings
  // taken before this line, the accent would be lost.
  useThemeStore.getState().setSpec({ id: 'mine', name: 'Mine', dark: { accent: '#123456' } });
  storage.getState().applyLocalSettings({ devModeEnabled: true });
  const { customThemeSpec, ...saved } = loadLocalSettings();
  expect(saved).toMatchObject({ debugMode: true, devModeEnabled: true });
  expect(customThemeSpec).toContain('#123456');
});
