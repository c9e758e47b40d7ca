import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openKeyValueStore, defaultKeyValueStore as store } from '@/platform/keyValueStore';
import { settingsDefaults } from './accountSettings';
import { localSettingsDefaults } from './localSettings';
import {
  clearPersistence,
  loadAnnouncedSecretPrompts,
  loadCachedThreadProjects,
  loadCustomThemeSpecJson,
  loadPendingSettings,
  loadProfile,
  loadSessionDrafts,
  loadSettings,
  loadThemePreference,
  loadUnsentTexts,
  saveAnnouncedSecretPrompts,
  saveCachedThreadProjects,
  saveLocalSettings,
  savePendingSettings,
  saveProfile,
  saveQueuedMessages,
  saveSessionDrafts,
  saveSettings,
  saveUnsentText,
} from './persistence';
import { profileDefaults } from './profile';

const PROJECT = { machineId: 'm', workdir: '/w', createdAt: 1, updatedAt: 2 };

beforeEach(() => store.clearAll());
afterEach(() => vi.restoreAllMocks());

/** Lets a write succeed only when `accepts` says so, and fails it with the given message otherwise. */
function failWrites(message: string, accepts: () => boolean = () => false) {
  const write = store.set;
  vi.spyOn(store, 'set').mockImplementation((key, value) => {
    if (!accepts()) throw new Error(message);
    write(key, value);
  });
}

test('account settings and their pending change come back, and their API keys are never stored in the clear', () => {
  saveSettings({ ...settingsDefaults, viewInline: true, inferenceOpenAIKey: 'sk-1' }, 7);
  savePendingSettings({ inferenceOpenAIKey: 'sk-2' });

  expect(store.getString('settings')).not.toContain('sk-1');
  expect(store.getString('pending-settings')).not.toContain('sk-2');
  expect(loadSettings()).toEqual({
    settings: { ...settingsDefaults, viewInline: true, inferenceOpenAIKey: 'sk-1' },
    version: 7,
  });
  expect(loadPendingSettings()).toEqual({ inferenceOpenAIKey: 'sk-2' });
});

test.each<[string, string, boolean, number | null]>([
  ['stored in the clear by an earlier version', '{"settings":{"viewInline":true},"version":7}', true, 7],
  ['that are no JSON', 'viewInline', false, null],
  ['with an unreadable field', '{"settings":{"viewInline":true,"profiles":1},"version":7}', false, null],
])('account settings %s are read with the version that they stand for', (_, text, viewInline, version) => {
  store.set('settings', text);
  expect(loadSettings()).toEqual({ settings: { ...settingsDefaults, viewInline }, version });
});

test('a pending change holds only what was changed, and is dropped when unreadable', () => {
  store.set('pending-settings', '{"viewInline":true,"x":1}');
  expect(loadPendingSettings()).toEqual({ viewInline: true });
  store.set('pending-settings', '{"viewInline":"yes","showLineNumbers":true}');
  expect(loadPendingSettings()).toEqual({});
});

test('the theme is read from the local settings', () => {
  expect([loadThemePreference(), loadCustomThemeSpecJson()]).toEqual(['adaptive', null]);
  saveLocalSettings({ ...localSettingsDefaults, themePreference: 'dark', customThemeSpec: '{}' });
  expect([loadThemePreference(), loadCustomThemeSpecJson()]).toEqual(['dark', '{}']);
});

test('maps and lists of the wrong shape read as empty, entries of the wrong type are left out', () => {
  store.set('session-drafts', '["a"]');
  expect(loadSessionDrafts()).toEqual({});
  store.set('session-drafts', '{"a":"hello","b":1}');
  expect(loadSessionDrafts()).toEqual({ a: 'hello' });
  store.set('cached-thread-projects', '{"0":{}}');
  expect(loadCachedThreadProjects()).toEqual([]);
  store.set('secret-prompt-announced-v1', '["a",1,"b"]');
  expect(loadAnnouncedSecretPrompts()).toEqual(['a', 'b']);
});

test('a tab that has yet to see what another one kept of unsent texts does not undo it', () => {
  const unsent = (id: string, keptAt: number) => ({ sessionId: 's', id, text: id, keptAt });
  store.set('unsent-texts', '[{"sessionId":"s","id":"of an earlier version","text":"old"}]');
  saveUnsentText(unsent('of the other tab', 2));
  vi.spyOn(store, 'getString').mockReturnValue(undefined);
  vi.spyOn(store, 'getAllKeys').mockReturnValue([]);
  saveUnsentText(unsent('of this tab', 1));
  vi.restoreAllMocks();
  const ids = () => loadUnsentTexts().map(({ id }) => id);
  expect(ids()).toEqual(['of an earlier version', 'of this tab', 'of the other tab']);
  expect(ids()).toHaveLength(3);
});

test('unsent texts of an earlier version stay in its list until the store has room for their records', () => {
  const texts = ['one', 'two'].map((id) => ({ sessionId: 's', id, text: id }));
  store.set('unsent-texts', JSON.stringify(texts));
  failWrites('The quota has been exceeded', () => !store.getAllKeys().includes('unsent-text/s/one'));
  const ids = () => loadUnsentTexts().map(({ id }) => id);
  expect(ids()).toEqual(['one']);
  vi.restoreAllMocks();
  expect(ids().sort()).toEqual(['one', 'two']);
  expect(store.getString('unsent-texts')).toBeUndefined();
});

test('only the last 200 announced prompts are remembered', () => {
  const ids = Array.from({ length: 250 }, (_, index) => `${index}`);
  saveAnnouncedSecretPrompts(ids);
  expect(loadAnnouncedSecretPrompts()).toEqual(ids.slice(50));
});

test('on a full store, copies of what machines have make room for another value, but not for themselves', () => {
  saveCachedThreadProjects([PROJECT]);
  saveQueuedMessages('a', [{ id: 'm' }]);
  failWrites(
    'write failed: No space left on device',
    () => !store.getAllKeys().some((key) => /^(?:cached-thread-projects|queued-messages)/.test(key)),
  );

  saveCachedThreadProjects([PROJECT, { ...PROJECT, workdir: '/other' }]);
  expect(loadCachedThreadProjects()).toEqual([PROJECT]);

  saveProfile({ ...profileDefaults, id: 'u' });
  expect(loadProfile().id).toBe('u');
  expect(loadCachedThreadProjects()).toEqual([]);
});

test('a draft is worth more than the cached list of conversations', () => {
  const list = openKeyValueStore('session-list-cache');
  list.set('of-a-machine', 'x');
  failWrites('The quota has been exceeded', () => list.getAllKeys().length === 0);
  saveQueuedMessages('a', [{ id: 'm' }]);
  expect(list.getAllKeys()).toHaveLength(1);
  saveSessionDrafts({ a: 'An hour of work' });
  expect(loadSessionDrafts()).toEqual({ a: 'An hour of work' });
});

test('a write that fails for another reason costs nothing and leaves the old value', () => {
  saveCachedThreadProjects([PROJECT]);
  saveProfile({ ...profileDefaults, id: 'old' });
  failWrites('The file is locked');
  saveProfile({ ...profileDefaults, id: 'new' });
  expect(loadProfile().id).toBe('old');
  expect(loadCachedThreadProjects()).toEqual([PROJECT]);
});

test('clearing empties the default store, whoever wrote to it, and no other', () => {
  const other = openKeyValueStore('session-list-cache');
  other.set('a', '1');
  saveProfile(profileDefaults);
  store.set('changelog-last-viewed-version', 3);
  clearPersistence();
  expect(store.getAllKeys()).toEqual([]);
  expect(other.getString('a')).toBe('1');
});
