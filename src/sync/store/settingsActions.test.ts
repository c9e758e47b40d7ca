import { expect, test } from 'vitest';
import { settingsDefaults } from '../settings/accountSettings';
import { loadSettings } from '../settings/persistence';
import { createStorage, storage } from './storage';

const held = () => {
  const { settings, settingsVersion } = storage.getState();
  return [settings.viewInline, settings.experiments, settingsVersion];
};

test("a change made here holds until a newer record of the server's comes", () => {
  const { applySettings, applySettingsLocal } = storage.getState();
  applySettings({ ...settingsDefaults, viewInline: true }, 0);
  expect(held()).toEqual([true, true, 0]);

  applySettingsLocal({ experiments: false });
  applySettings(settingsDefaults, 0);
  expect(held()).toEqual([true, false, 0]);
  expect(loadSettings()).toMatchObject({ settings: { viewInline: true, experiments: false }, version: 0 });

  applySettings(settingsDefaults, 3);
  applySettings({ ...settingsDefaults, viewInline: true }, 2);
  expect(held()).toEqual([false, true, 3]);
  expect(loadSettings()).toEqual({ settings: settingsDefaults, version: 3 });
});

test("two tabs keep each other's device settings and project folders", () => {
  const [first, second] = [createStorage().getState(), createStorage().getState()];
  first.applyLocalSettings({ themePreference: 'dark' });
  first.upsertThreadProject({ machineId: 'm', workdir: '/a' });
  second.applyLocalSettings({ selectedMachineIdFilter: 'm' });
  second.upsertThreadProject({ machineId: 'm', workdir: '/b' });

  const { localSettings, cachedThreadProjects } = createStorage().getState();
  expect(localSettings).toMatchObject({ themePreference: 'dark', selectedMachineIdFilter: 'm' });
  expect(cachedThreadProjects.map(({ workdir }) => workdir)).toEqual(['/a', '/b']);
});
