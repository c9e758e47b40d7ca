/*
 * The tests run the settings refresh against a small server kept in memory, which holds one record
 * as text with a version. A change is accepted only if it names the current version; otherwise the
 * answer is a 409 with the record as it is now. `meanwhile` runs between the arrival of a change
 * and that check, which lets a test slip in a write from another device or a further local change.
 * The outcome is read in three places: the store, the pending settings on the device, and what the
 * server received.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { settingsDefaults } from '../settings/accountSettings';
import { loadPendingSettings, savePendingSettings } from '../settings/persistence';
import { storage } from '../store/storage';
import { createSettingsRefresh } from './settingsRefresh';
import { signedInContext } from './syncContext.fixture';

/** The account's settings on the server. */
let server: { text: string | undefined; version: number };
/**
 * Every change that reached the server, refused ones included.
 */
let sent: { record: Record<string, unknown>; expectedVersion: number }[];
/** Runs while the server handles a change. */
let meanwhile: () => void;
let refresh: ReturnType<typeof createSettingsRefresh>;

beforeEach(() => {
  server = { text: undefined, version: 0 };
  sent = [];
  meanwhile = () => {};
  // Pending settings outlive a refresh object, so leftovers of one test would be sent by the next.
  savePendingSettings({});
  // A version of null means that no record of the server has been taken over yet.
  storage.setState({ settings: settingsDefaults, settingsVersion: null });
  refresh = createSettingsRefresh(
    signedInContext(async (_path, options) => {
      if (options?.method !== 'POST') {
        // Without a record the text is undefined, and JSON leaves the field out.
        return Response.json({ settings: server.text, settingsVersion: server.version });
      }
      const { settings, expectedVersion } = JSON.parse(String(options.body));
      sent.push({ record: JSON.parse(settings), expectedVersion });
      // Has to run before the comparison below, or a write from another device could not cause a
      // conflict.
      meanwhile();
      if (expectedVersion !== server.version) {
        const { text: currentSettings, version: currentVersion } = server;
        return Response.json(
          { success: false, error: 'version-mismatch', currentSettings, currentVersion },
          { status: 409 },
        );
      }
      // The text replaces the whole record, so a change has to arrive merged with all other
      // fields.
      server = { text: settings, version: server.version + 1 };
      return Response.json({ success: true });
    }),
  );
});

afterEach(() => refresh.settingsSync.stop());

const otherDeviceWrites = (record: object) => {
  server = { text: JSON.stringify(record), version: server.version + 1 };
};

test('a change is sent until it meets the record that the server has then, and nothing of either is lost', async () => {
  otherDeviceWrites({ voiceModel: 'first' });
  const writes = [{ voiceModel: 'second', fromAnotherVersion: 1 }];
  // `splice` empties the list, so only the first attempt meets a conflict.
  meanwhile = () => writes.splice(0).forEach(otherDeviceWrites);
  refresh.applySettings({ lastUsedAgent: 'codex' });
  expect(storage.getState().settings.lastUsedAgent).toBe('codex');
  await refresh.settingsSync.invalidateAndAwait();

  // The first attempt expects 0, but the server is at 1 and moves to 2 meanwhile. The second
  // expects 2, is accepted, and makes it 3.
  expect(sent.map(({ expectedVersion }) => expectedVersion)).toEqual([0, 2]);
  const { settings, settingsVersion } = storage.getState();
  expect(settings).toMatchObject({ voiceModel: 'second', lastUsedAgent: 'codex', fromAnotherVersion: 1 });
  expect(settingsVersion).toBe(3);
  expect(loadPendingSettings()).toEqual({});
});

test('after three conflicts the change waits for another time, and still shows', async () => {
  // Writes at every attempt, so the server is always one version ahead of the change.
  meanwhile = () => otherDeviceWrites({});
  refresh.applySettings({ lastUsedAgent: 'codex' });
  await refresh.settingsSync.invalidateAndAwait();
  expect(sent).toHaveLength(3);
  expect(loadPendingSettings()).toEqual({ lastUsedAgent: 'codex' });
  expect(storage.getState().settings.lastUsedAgent).toBe('codex');
});

test('what another tab has yet to send stays on the device', async () => {
  // Written to the device directly, as another tab would do, so this refresh never had the change
  // itself.
  savePendingSettings({ viewInline: true });
  refresh.applySettings({ lastUsedAgent: 'codex' });
  expect(loadPendingSettings()).toEqual({ viewInline: true, lastUsedAgent: 'codex' });
  await refresh.settingsSync.invalidateAndAwait();
  // Only what this refresh has sent is cleared.
  expect(loadPendingSettings()).toEqual({ viewInline: true });
});

test('what is changed again while it is sent is sent again', async () => {
  const changes = ['gemini'];
  meanwhile = () => {
    // Happens once, while `codex` is on its way.
    for (const lastUsedAgent of changes.splice(0)) refresh.applySettings({ lastUsedAgent });
  };
  refresh.applySettings({ lastUsedAgent: 'codex', experiments: false });
  await refresh.settingsSync.invalidateAndAwait();
  // `experiments` was accepted as sent and is cleared. `lastUsedAgent` no longer has the value
  // that was sent, so it stays pending.
  expect(loadPendingSettings()).toEqual({ lastUsedAgent: 'gemini' });
  expect(storage.getState().settings.lastUsedAgent).toBe('gemini');
  // Waits for the further round that carries `gemini`.
  await refresh.settingsSync.awaitQueue(1_000);
  expect(JSON.parse(server.text ?? '')).toMatchObject({ lastUsedAgent: 'gemini', experiments: false });
  expect(loadPendingSettings()).toEqual({});
});

test('a record that this app cannot read keeps all of its fields but the changed one', async () => {
  // `profiles` is a text here, which makes the whole record unreadable to the app: the store keeps
  // its defaults and no version.
  const record = { voiceModel: 'theirs', profiles: 'of a newer form', experiments: false };
  otherDeviceWrites(record);
  await refresh.settingsSync.invalidateAndAwait();
  expect(storage.getState()).toMatchObject({ settings: settingsDefaults, settingsVersion: null });

  refresh.applySettings({ lastUsedAgent: 'codex' });
  await refresh.settingsSync.invalidateAndAwait();
  // The change is laid over the server's raw record, not over the defaults in the store, which
  // would wipe the other fields.
  expect(JSON.parse(server.text ?? '')).toEqual({ ...record, lastUsedAgent: 'codex' });
  expect(storage.getState().settingsVersion).toBeNull();
});

test('pushed settings do not take back what still waits to be sent', () => {
  refresh.applySettings({ lastUsedAgent: 'codex' });
  // The pending `codex` is laid over the pushed `claude`, while `voiceModel` and version 7 are
  // taken as they come.
  refresh.applyPushedSettings({ lastUsedAgent: 'claude', voiceModel: 'theirs' }, 7);
  expect(storage.getState()).toMatchObject({
    settings: { lastUsedAgent: 'codex', voiceModel: 'theirs' },
    settingsVersion: 7,
  });
});
