/**
 * Keeps the account's settings the same here and on the server. A change made on this device shows at once and waits
 * among the pending ones until the server has taken it, over restarts too.
 */
import { z } from 'zod';
import { captureAccount } from '@/sync/server/captureAccount';
import { setAnalyticsOptOut } from '@/track/tracking';
import { isJsonObject, parseJson } from '@/utils/json';
import {
  isReadableSettings,
  applySettings as mergeSettings,
  type Settings,
  settingsParse,
} from '../settings/accountSettings';
import { loadPendingSettings, savePendingSettings } from '../settings/persistence';
import { storage } from '../store/storage';
import { InvalidateSync } from './invalidateSync';
import type { SyncContext } from './syncContext';

const SEND_TRIES = 3;

const SentSchema = z.object({
  success: z.boolean().catch(false),
  error: z.string().catch(''),
  currentSettings: z.string().nullish().catch(null),
  currentVersion: z.number().catch(0),
});
const ReadSchema = z.object({ settings: z.string().nullish(), settingsVersion: z.number() });

export function createSettingsRefresh(context: SyncContext) {
  const settingsSync = new InvalidateSync(syncSettings);
  let pending = loadPendingSettings();
  /**
   * The server's record while this app can't read it. It never enters the store: the defaults in place of its unreadable
   * fields would reach all devices with the next change.
   */
  let unreadable: { record: Readonly<Record<string, unknown>>; version: number } | null = null;

  function applySettings(change: Partial<Settings>): void {
    storage.getState().applySettingsLocal(change);
    setPending({ ...pending, ...change });
    if ('analyticsOptOut' in change) applyAnalyticsOptOut();
    settingsSync.invalidate();
  }

  function applyPushedSettings(record: unknown, version: number): void {
    if (record !== undefined && !isReadableSettings(record)) {
      unreadable = { record: isJsonObject(record) ? record : {}, version };
      return;
    }
    unreadable = null;
    storage.getState().applySettings(mergeSettings(settingsParse(record), pending), version);
    applyAnalyticsOptOut();
  }

  async function syncSettings(): Promise<void> {
    if (!context.hasServerAccess()) return;
    const isCurrent = captureAccount();
    await sendPending(isCurrent);
    const response = await context.request('/v1/account/settings');
    if (!response.ok) throw new Error(`Failed to fetch settings: ${response.status}`);
    const { settings, settingsVersion } = ReadSchema.parse(await response.json());
    if (isCurrent()) applyPushedSettings(readRecord(settings), settingsVersion);
  }

  async function sendPending(isCurrent: () => boolean): Promise<void> {
    for (let tries = 0; Object.keys(pending).length > 0; tries++) {
      if (tries === SEND_TRIES) {
        throw new Error(`Settings sync failed after ${SEND_TRIES} retries due to version conflicts`);
      }
      const sent = pending;
      const { success, error, currentSettings, currentVersion } = await send(sent);
      if (!isCurrent()) return;
      if (success) {
        setPending(withoutSent(pending, sent));
        return;
      }
      if (error !== 'version-mismatch') throw new Error(`Failed to sync settings: ${error}`);
      applyPushedSettings(readRecord(currentSettings), currentVersion);
    }
  }

  async function send(change: Partial<Settings>): Promise<z.infer<typeof SentSchema>> {
    const { settings, settingsVersion } = storage.getState();
    const [record, expectedVersion] = unreadable
      ? [{ ...unreadable.record, ...change }, unreadable.version]
      : [mergeSettings(settings, change), settingsVersion ?? 0];
    const response = await context.request('/v1/account/settings', {
      method: 'POST',
      body: JSON.stringify({ settings: JSON.stringify(record), expectedVersion }),
    });
    // A refusal is JSON as well.
    return SentSchema.parse(await response.json());
  }

  function setPending(change: Partial<Settings>): void {
    // The same record has the pending changes of other browser tabs.
    const ofOthers = Object.entries(loadPendingSettings()).filter(([key]) => !Object.hasOwn(pending, key));
    pending = change;
    savePendingSettings({ ...Object.fromEntries(ofOthers), ...change });
  }

  return { settingsSync, applySettings, applyPushedSettings };
}

function applyAnalyticsOptOut(): void {
  setAnalyticsOptOut(storage.getState().settings.analyticsOptOut);
}

/** The changes that are still to be sent: a value that was changed again while it was sent stays. */
function withoutSent(pending: Partial<Settings>, sent: Partial<Settings>): Partial<Settings> {
  const given = new Map(Object.entries(sent));
  return Object.fromEntries(
    Object.entries(pending).filter(([key, value]) => !Object.is(given.get(key), value)),
  );
}

/** Undefined without a text; null when the text is no JSON. */
function readRecord(text: string | null | undefined): unknown {
  if (!text) return undefined;
  return parseJson(text) ?? null;
}
