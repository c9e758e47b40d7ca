// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { settingsDefaults } from '../settings/accountSettings';
import { loadLocalSettings, loadSettings, saveLocalSettings } from '../settings/persistence';
import { createStorage, storage } from './storage';

/**
 * Two settings and the version, enough to see which record won.
 */
const current = () => {
  const { settings, settingsVersion } = storage.getState();
  return [settings.viewInline, settings.experiments, settingsVersion];
};

/**
 * Records differ only by key, so that two of them are told apart by it alone.
 */
const usage = (key: string) => ({
  key,
  sessionId: 's',
  timestamp: 1,
  totalTokens: 1,
  inputTokens: 1,
  outputTokens: 0,
  cacheCreationTokens: 0,
  cacheReadTokens: 0,
  totalCostYuan: 0,
  inputCostYuan: 0,
  outputCostYuan: 0,
});

test("a change made here holds until a newer record of the server's comes", () => {
  const { applySettings, applySettingsLocal } = storage.getState();
  applySettings({ ...settingsDefaults, viewInline: true }, 0);
  expect(current()).toEqual([true, true, 0]);

  applySettingsLocal({ experiments: false });
  // Version 0 is already applied, so this record is refused and the local change stays, both in
  // the store and in what was saved.
  applySettings(settingsDefaults, 0);
  expect(current()).toEqual([true, false, 0]);
  expect(loadSettings()).toMatchObject({ settings: { viewInline: true, experiments: false }, version: 0 });

  // A higher version replaces the whole record, including the local change to experiments. The
  // record with version 2 then comes too late and is refused.
  applySettings(settingsDefaults, 3);
  applySettings({ ...settingsDefaults, viewInline: true }, 2);
  expect(current()).toEqual([false, true, 3]);
  expect(loadSettings()).toEqual({ settings: settingsDefaults, version: 3 });
});

test("two tabs keep each other's settings, usage and project folders", () => {
  // Both stores exist before either writes, so the second never sees the first's changes in
  // memory. They survive only if each save merges into the stored record.
  const [first, second] = [createStorage().getState(), createStorage().getState()];
  first.applySettingsLocal({ viewInline: true });
  first.applyLocalSettings({ themePreference: 'dark' });
  first.applyLocalProxyUsage(usage('a'));
  first.upsertThreadProject({ machineId: 'm', workdir: '/a' });
  second.applySettingsLocal({ experiments: false });
  second.applyLocalSettings({ selectedMachineIdFilter: 'm' });
  second.applyLocalProxyUsage(usage('b'));
  second.upsertThreadProject({ machineId: 'm', workdir: '/b' });

  // A third store starts from what was saved, so it shows the combined result.
  const { settings, localSettings, localProxyUsage, cachedThreadProjects } = createStorage().getState();
  expect(settings).toMatchObject({ viewInline: true, experiments: false });
  expect(localSettings).toMatchObject({ themePreference: 'dark', selectedMachineIdFilter: 'm' });
  expect(Object.keys(localProxyUsage.records)).toEqual(['a', 'b']);
  expect(cachedThreadProjects.map(({ workdir }) => workdir)).toEqual(['/a', '/b']);
});

test('a device setting that another tab changes applies here too, except for what this window shows', () => {
  const { getState } = createStorage();
  getState().applyLocalSettings({ selectedMachineIdFilter: 'here' });
  const elsewhere = { ...loadLocalSettings(), devModeEnabled: true, selectedMachineIdFilter: 'there' };
  // Saved past the store, as another tab would do it.
  saveLocalSettings(elsewhere);
  // Browsers send storage events only to other windows, so the event is dispatched by hand.
  dispatchEvent(new StorageEvent('storage', { key: 'default/local-settings' }));
  expect(getState().localSettings).toEqual({ ...elsewhere, selectedMachineIdFilter: 'here' });
  const { localSettings: reloaded } = createStorage().getState();
  // The stored record now says 'there'. The reloaded store still gets 'here', because
  // applyLocalSettings also passes the chosen machine to keepChosenMachine.
  expect(reloaded.selectedMachineIdFilter).toBe('here');
});
