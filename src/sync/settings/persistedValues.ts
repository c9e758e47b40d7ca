/** The load and the write step of every value in the default store. Neither ever throws. */
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import { errorText } from '@/utils/errorText';
import { clearLargeCaches } from '../cache/clearLargeCaches';
import { mayWriteRecords } from './recordsOwner';
import { openSealedText, sealText } from './sealedText';

export type PersistedKey =
  | 'settings'
  | 'pending-settings'
  | 'local-settings'
  | 'profile'
  | 'local-proxy-usage'
  | 'session-drafts'
  | 'answering'
  | `begun-answers/${string}`
  | 'unsent-texts'
  | `unsent-text/${string}`
  | `queued-messages/${string}`
  | `message-edit/${string}`
  | `todo-edit/${string}`
  | `open-hosted-change/${string}`
  | 'session-permission-modes'
  | 'session-runtime-efforts'
  | 'session-fast-modes'
  | 'session-sandbox-policies'
  | 'cached-thread-projects'
  | 'secret-prompt-announced-v1';

/** The account settings can hold API keys. */
const SEALED_KEYS: readonly PersistedKey[] = ['settings', 'pending-settings'];

/** The beginnings of the keys that the user misses least when another value needs the room. */
const EVICTABLE_KEYS = ['cached-thread-projects', 'queued-messages/'] as const;

/** The stored JSON value, or undefined when there is none that can be read. */
export function readPersisted(key: PersistedKey): unknown {
  try {
    const stored = defaultKeyValueStore.getString(key);
    if (!stored) return undefined;
    return JSON.parse(SEALED_KEYS.includes(key) ? openSealedText(stored) : stored);
  } catch {
    // The record's defaults stand in; the value stays in the store until its key is next written.
    return undefined;
  }
}

/** Whether the value was written. When not, the store keeps the old value and memory is ahead of it. */
export function writePersisted(key: PersistedKey, value: unknown): boolean {
  if (!mayWriteRecords()) return false;
  const write = () => {
    const text = JSON.stringify(value);
    defaultKeyValueStore.set(key, SEALED_KEYS.includes(key) ? sealText(text) : text);
  };
  const isCopy = EVICTABLE_KEYS.some((start) => key.startsWith(start));
  const evictOthers = () => {
    for (const evictable of EVICTABLE_KEYS.flatMap(persistedKeys)) {
      if (evictable !== key) defaultKeyValueStore.delete(evictable);
    }
  };
  const waysToMakeRoom = [() => {}, evictOthers, ...(isCopy ? [] : [clearLargeCaches])];
  for (const makeRoom of waysToMakeRoom) {
    try {
      makeRoom();
      write();
      return true;
    } catch (error) {
      if (!isFullStore(error)) return false;
    }
  }
  return false;
}

/** The keys that begin so. */
export function persistedKeys<Start extends string>(start: Start): `${Start}${string}`[] {
  try {
    return defaultKeyValueStore
      .getAllKeys()
      .filter((key): key is `${Start}${string}` => key.startsWith(start));
  } catch {
    return [];
  }
}

export function deletePersisted(key: PersistedKey): void {
  if (!mayWriteRecords()) return;
  try {
    defaultKeyValueStore.delete(key);
  } catch {
    // A store that can't be written keeps the value, as it does when a write fails.
  }
}

/** Platforms agree on no error type for a full store, only on these words. */
function isFullStore(error: unknown): boolean {
  return /quota|not enough space|no space/i.test(errorText(error));
}
