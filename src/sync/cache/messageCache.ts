/**
 * The newest page of each session's transcript, kept on the device so that a conversation opens with its last
 * messages. The account can change at every wait: each operation tests the cache generation again after it,
 * and takes back a write that has lost its owner. A key whose stored state is uncertain after a failure is
 * quarantined, that is neither read nor touched, until a write or a removal of it succeeds.
 */
import { type AsyncKeyValueStore, asyncKeyValueStore } from '@/platform/asyncKeyValueStore';
import { createKeyQueue } from '@/utils/keyQueue';
import { whenIdle } from '@/utils/whenIdle';
import { mobileCacheGeneration, mobileCacheIsSignedOut, mobileCacheScope } from './cacheScope';
import { forgetMobileProjection } from './displayProjections';
import {
  type EntryUpdate,
  isMessageCacheKey,
  isMessageCacheKeyOf,
  MESSAGE_CACHE_MAX_LENGTH,
  type MessageCacheEntry,
  type MessageToCache,
  messageCacheKey,
  parseMessageCacheEntry,
  touchEntry,
  updateEntry,
} from './messageCacheEntry';

const EVICTION_TARGET_LENGTH = 2_097_152;

export type SaveCacheOptions = EntryUpdate & {
  machineId?: string;
  /** Whether the caller's request is still the one that may write. */
  ownsCommit?: () => boolean;
};

type StoredEntry = { text: string; entry: MessageCacheEntry | null };
type EntrySize = { length: number; lastAccessedAt: number };

export function createMessageCache(store: AsyncKeyValueStore) {
  const queue = createKeyQueue();
  const quarantine = new Set<string>();
  /** What this run has written or measured. */
  const sizes = new Map<string, EntrySize>();
  let measured: { generation: number; done: Promise<void> } | null = null;

  /** Makes a change after which the key's state is known again, or else uncertain. */
  const settle = async (key: string, change: () => Promise<void>, failure: string) => {
    sizes.delete(key);
    try {
      await change();
      quarantine.delete(key);
    } catch (cause) {
      quarantine.add(key);
      throw new Error(failure, { cause });
    }
  };

  const remove = (key: string) =>
    settle(key, () => store.removeItem(key), 'Message cache removal uncertain; key quarantined');

  const putBack = (key: string, before: string | null) =>
    settle(
      key,
      () => (before === null ? store.removeItem(key) : store.setItem(key, before)),
      'Message cache compensation failed; physical key quarantined',
    );

  const noteSize = (key: string, text: string, { meta }: MessageCacheEntry) =>
    sizes.set(key, { length: text.length, lastAccessedAt: meta.lastAccessedAt });

  const read = async (key: string, generation: number): Promise<StoredEntry | null> => {
    const isReadable = () => mobileCacheGeneration() === generation && !quarantine.has(key);
    if (!isReadable()) return null;
    const text = await store.getItem(key);
    return text === null || !isReadable() ? null : { text, entry: parseMessageCacheEntry(text) };
  };

  /** Only for operations queued on the key: what cannot be read is removed. */
  const readOrRemove = async (key: string, generation: number) => {
    const stored = await read(key, generation);
    if (stored?.entry) return { text: stored.text, entry: stored.entry };
    if (stored) await remove(key);
    return null;
  };

  const scheduleEviction = () => {
    const evict = () => {
      // The next save schedules another one.
      evictIfNeeded().catch(() => {});
    };
    whenIdle(evict, { key: 'message-cache-eviction' });
  };

  const save = async (
    key: string,
    generation: number,
    rows: readonly MessageToCache[],
    options: SaveCacheOptions,
  ): Promise<MessageCacheEntry> => {
    const isRevoked = () => mobileCacheGeneration() !== generation || options.ownsCommit?.() === false;
    if (isRevoked()) return { messages: [], meta: { lastAccessedAt: 0, maxSeq: 0 } };

    const stored = await read(key, generation);
    // The text of a quarantined key was not read: taking the write back leaves nothing in its place.
    const before = stored?.text ?? null;
    const entry = updateEntry(stored?.entry ?? null, rows, options, Date.now());
    if (isRevoked() || mobileCacheIsSignedOut()) return entry;

    const text = JSON.stringify(entry);
    if (text.length > MESSAGE_CACHE_MAX_LENGTH) {
      await remove(key);
      if (isRevoked()) await putBack(key, before);
      return entry;
    }

    const failure = await store.setItem(key, text).then(
      () => null,
      (cause: unknown) => ({ cause }),
    );
    if (isRevoked()) {
      await putBack(key, before);
      return entry;
    }
    scheduleEviction();
    if (failure) {
      quarantine.add(key);
      throw new Error('Message cache write failed; physical key quarantined', failure);
    }
    quarantine.delete(key);
    noteSize(key, text, entry);
    return entry;
  };

  const touch = async (key: string, generation: number): Promise<MessageCacheEntry | null> => {
    const stored = await readOrRemove(key, generation);
    if (!stored) return null;
    const entry = touchEntry(stored.entry, Date.now());
    try {
      const text = JSON.stringify(entry);
      if (text.length > MESSAGE_CACHE_MAX_LENGTH) {
        await remove(key);
        return null;
      }
      await store.setItem(key, text);
      if (mobileCacheGeneration() !== generation) {
        await putBack(key, stored.text);
        return null;
      }
      noteSize(key, text, entry);
      return entry;
    } catch (cause) {
      quarantine.add(key);
      sizes.delete(key);
      throw new Error('Message cache access touch uncertain; key quarantined', { cause });
    }
  };

  const measureStored = async (generation: number) => {
    const keys = new Set([...sizes.keys(), ...(await store.getAllKeys()).filter(isMessageCacheKey)]);
    for (const key of keys) {
      const measure = async () => {
        const stored = await readOrRemove(key, generation);
        if (stored) noteSize(key, stored.text, stored.entry);
        else sizes.delete(key);
      };
      // An entry that cannot be read now is left out; the others still count.
      await queue.run(key, measure).catch(() => {});
    }
  };

  /**
   * Measures all stored entries once for each account: those of earlier runs are unknown, and a sign-out may have removed
   * others.
   */
  const knowAllSizes = (): Promise<void> => {
    const generation = mobileCacheGeneration();
    if (measured?.generation === generation) return measured.done;
    const current = { generation, done: measureStored(generation) };
    measured = current;
    return current.done.catch((error) => {
      if (measured === current) measured = null;
      throw error;
    });
  };

  const evictIfNeeded = async ({
    maxBytes = MESSAGE_CACHE_MAX_LENGTH,
    targetBytes = EVICTION_TARGET_LENGTH,
  } = {}): Promise<void> => {
    await knowAllSizes();
    let total = 0;
    for (const size of sizes.values()) total += size.length;
    if (total <= maxBytes) return;
    const oldestFirst = [...sizes].sort(([, a], [, b]) => a.lastAccessedAt - b.lastAccessedAt);
    for (const [key, chosen] of oldestFirst) {
      if (total < targetBytes) return;
      total -= chosen.length;
      // An entry that was saved or touched after it was chosen has a new record and is spared.
      await queue.run(key, async () => {
        if (sizes.get(key) === chosen) await remove(key);
      });
    }
  };

  const keyOf = (sessionId: string, machineId: string) =>
    messageCacheKey(mobileCacheScope(), machineId, sessionId);

  const loadCache = (sessionId: string, machineId = ''): Promise<MessageCacheEntry | null> => {
    const key = keyOf(sessionId, machineId);
    const generation = mobileCacheGeneration();
    return queue.run(key, () => touch(key, generation));
  };

  return {
    evictIfNeeded,

    /** Resolves to the new entry, even when it is not stored because the save has lost its owner. */
    saveCache(
      sessionId: string,
      messages: readonly MessageToCache[],
      options: SaveCacheOptions = {},
    ): Promise<MessageCacheEntry> {
      const key = keyOf(sessionId, options.machineId ?? '');
      const generation = mobileCacheGeneration();
      return queue.run(key, () => save(key, generation, messages, options));
    },

    /** Counts as an access: what was read last is evicted last. */
    loadCache,

    async touchCache(sessionId: string, machineId?: string): Promise<void> {
      await loadCache(sessionId, machineId);
    },

    /** One read and no write, for the first paint. */
    async peekCache(sessionId: string, machineId = ''): Promise<MessageCacheEntry | null> {
      const key = keyOf(sessionId, machineId);
      const generation = mobileCacheGeneration();
      await queue.settled(key);
      const stored = await read(key, generation);
      if (!stored || stored.entry) return stored?.entry ?? null;
      // The removal waits for its turn: a save that was queued meanwhile may have replaced the text.
      return (await queue.run(key, () => readOrRemove(key, generation)))?.entry ?? null;
    },

    /** Removes the session's entries of every machine, and its display projections. */
    async clearCache(sessionId: string): Promise<void> {
      forgetMobileProjection(sessionId);
      const scope = mobileCacheScope();
      // Noted before the wait: a write that lands during it may be missing in the store's list.
      const queued = queue.keys();
      const keys = new Set([...queued, ...(await store.getAllKeys())]);
      const own = [...keys].filter((key) => isMessageCacheKeyOf(key, scope, sessionId));
      await Promise.all(own.map((key) => queue.run(key, () => remove(key))));
    },

    /** Resolves when all writes that were under way have ended. */
    drainMessageCacheWrites: (): Promise<void> => queue.allSettled(),
  };
}

export const {
  saveCache,
  loadCache,
  touchCache,
  peekCache,
  clearCache,
  evictIfNeeded,
  drainMessageCacheWrites,
} = createMessageCache(asyncKeyValueStore);
