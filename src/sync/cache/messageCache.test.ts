/*
 * Checks which store calls the message cache makes, in what order, and what is left under a key
 * when a request or an account ends halfway or the disk fails. Tests of plain results use the
 * memory store directly. Those about timing use a stepped store, where a call waits until the test
 * passes or fails it, so that an account can change between two chosen calls. Each test makes its
 * own cache, with its own queue, quarantine and sizes, but the cache scope is shared, so a new
 * account is configured before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type AsyncKeyValueStore, createMemoryAsyncStore } from '@/platform/asyncKeyValueStore';
import { configureMobileCacheScope, mobileCacheScope, resetMobileCacheScope } from './cacheScope';
import { loadMobileProjection, saveMobileProjection } from './displayProjections';
import { createMessageCache } from './messageCache';
import { messageCacheKey } from './messageCacheEntry';

const hello = { id: 'm1', createdAt: 1, role: 'user', text: 'hello' } as const;
const machineId = 'laptop';
const keyOf = (sessionId: string, machine = machineId) =>
  messageCacheKey(mobileCacheScope(), machine, sessionId);
/**
 * The text as it lies in the store, without the `maxSeq` that a written entry carries. A rewritten
 * entry therefore differs from it, and comparing texts shows whether the very same text was put
 * back.
 */
const entryText = (lastAccessedAt: number, length = 0) =>
  JSON.stringify({ messages: [{ ...hello, text: 'x'.repeat(length) }], meta: { lastAccessedAt } });

let account = 0;
const changeAccount = () => configureMobileCacheScope('https://server.test', `user-${++account}`);

beforeEach(() => {
  // Evictions wait for an idle moment, which comes when a test lets the clock run.
  vi.useFakeTimers({ toFake: ['setTimeout', 'Date'], now: 1000 });
  changeAccount();
});
afterEach(() => {
  vi.runOnlyPendingTimers();
  vi.useRealTimers();
});

/** A store whose calls wait until the test lets them through or fail. */
function createSteppedStore() {
  const values = createMemoryAsyncStore();
  const calls: { name: string; pass(): Promise<void>; fail(): Promise<void> }[] = [];
  // `setImmediate` is not among the faked timers. It fires once the waiting promise callbacks have
  // run, so by then the cache has reached its next store call.
  const settle = () => new Promise<void>((resolve) => setImmediate(resolve));
  // Nothing touches `values` until the call is passed: a read sees what is stored at that moment,
  // not when it was asked for.
  const step = <T>(name: string, act: () => Promise<T>) =>
    new Promise<T>((resolve, reject) => {
      calls.push({
        name,
        pass: () => act().then(resolve).then(settle),
        fail: () => {
          reject(new Error('disk failure'));
          return settle();
        },
      });
    });
  const store: AsyncKeyValueStore = {
    getItem: (key) => step('getItem', () => values.getItem(key)),
    setItem: (key, value) => step('setItem', () => values.setItem(key, value)),
    removeItem: (key) => step('removeItem', () => values.removeItem(key)),
    multiRemove: (keys) => step('multiRemove', () => values.multiRemove(keys)),
    getAllKeys: () => step('getAllKeys', () => values.getAllKeys()),
  };
  // Takes the oldest waiting call and insists on its name, so a test also fails when the cache
  // skips a store call or makes another one first.
  const next = async (name: string) => {
    await settle();
    const call = calls.shift();
    if (call?.name !== name) throw new Error(`expected ${name}, met ${call?.name ?? 'no call'}`);
    return call;
  };
  return { store, values, next };
}

test('a peek reads once and changes nothing; a load counts as an access', async () => {
  const store = createMemoryAsyncStore();
  const cache = createMessageCache(store);
  await store.setItem(keyOf('s1'), entryText(5));
  const reads = vi.spyOn(store, 'getItem');

  expect((await cache.peekCache('s1', machineId))?.meta.lastAccessedAt).toBe(5);
  expect(reads).toHaveBeenCalledTimes(1);
  expect((await cache.loadCache('s1', machineId))?.meta.lastAccessedAt).toBe(1000);
  expect((await cache.peekCache('s1', machineId))?.meta.lastAccessedAt).toBe(1000);
});

test.each(['peekCache', 'loadCache'] as const)('%s removes what it cannot read', async (read) => {
  const store = createMemoryAsyncStore();
  await store.setItem(keyOf('s1'), 'no entry');
  expect(await createMessageCache(store)[read]('s1', machineId)).toBeNull();
  expect(await store.getAllKeys()).toEqual([]);
});

test('a peek that meets an unreadable text spares the entry that has replaced it', async () => {
  const { store, values, next } = createSteppedStore();
  const cache = createMessageCache(store);
  await values.setItem(keyOf('s1'), 'no entry');

  const peeked = cache.peekCache('s1', machineId);
  const peekRead = await next('getItem');
  const saved = cache.saveCache('s1', [hello], { machineId });
  const saveRead = await next('getItem');
  // The peek finds `no entry` and queues its removal behind the save, which already holds the key.
  // After the save's write, that turn reads again, meets a valid entry and returns it with no
  // `removeItem`.
  await peekRead.pass();
  await saveRead.pass();
  await (await next('setItem')).pass();
  await saved;
  await (await next('getItem')).pass();
  expect((await peeked)?.messages).toHaveLength(1);
});

test.each([
  { lostBy: 'another account', had: 'an entry' },
  { lostBy: 'another account', had: null },
  { lostBy: 'a newer request', had: 'an entry' },
  { lostBy: 'a newer request', had: null },
])('a save that loses its owner to $lostBy leaves the key as it was ($had)', async ({ lostBy, had }) => {
  const before = had && entryText(5);
  // Before the write the save simply ends. After it, even after one that reported a failure, the
  // key may hold the new text, so the earlier state is restored.
  for (const lostAt of ['getItem', 'setItem', 'failing setItem']) {
    const { store, values, next } = createSteppedStore();
    const cache = createMessageCache(store);
    // Taken before the owner is lost: `keyOf` uses the current account, so after a change it would
    // name another key.
    const key = keyOf('s1');
    if (before) await values.setItem(key, before);
    let ownsCommit = true;
    const loseOwner = () => {
      if (lostBy === 'another account') changeAccount();
      else ownsCommit = false;
    };

    const saved = cache.saveCache('s1', [hello], { machineId, ownsCommit: () => ownsCommit });
    const read = await next('getItem');
    if (lostAt === 'getItem') loseOwner();
    await read.pass();
    if (lostAt !== 'getItem') {
      const write = await next('setItem');
      loseOwner();
      await (lostAt === 'setItem' ? write.pass() : write.fail());
      await (await next(before ? 'setItem' : 'removeItem')).pass();
    }
    // Losing the owner is no error, not even with a failed write: the revocation is tested first,
    // and the caller still gets the merged entry.
    expect((await saved).messages).toHaveLength(1);
    expect(await values.getItem(key)).toBe(before);
  }
});

test('a touch during which the account changes is taken back', async () => {
  const { store, values, next } = createSteppedStore();
  const key = keyOf('s1');
  await values.setItem(key, entryText(5));
  const loaded = createMessageCache(store).loadCache('s1', machineId);
  await (await next('getItem')).pass();
  const write = await next('setItem');
  changeAccount();
  await write.pass();
  // The second write puts back the text as it was read, so the old access time 5 is there again
  // rather than 1000.
  await (await next('setItem')).pass();
  expect(await loaded).toBeNull();
  expect(await values.getItem(key)).toBe(entryText(5));
});

test('nothing is stored for a request that is over, nor between a sign-out and the next sign-in', async () => {
  const store = createMemoryAsyncStore();
  const cache = createMessageCache(store);
  expect((await cache.saveCache('s1', [hello], { ownsCommit: () => false })).messages).toEqual([]);
  resetMobileCacheScope();
  expect((await cache.saveCache('s1', [hello])).messages).toHaveLength(1);
  expect(await store.getAllKeys()).toEqual([]);
  changeAccount();
  await cache.saveCache('s1', [hello]);
  expect(await store.getAllKeys()).toEqual([keyOf('s1', '')]);
});

test('a key whose write failed is a miss until a later write succeeds', async () => {
  const store = createMemoryAsyncStore();
  const cache = createMessageCache(store);
  await store.setItem(keyOf('s1'), entryText(5));
  vi.spyOn(store, 'setItem').mockRejectedValueOnce(new Error('disk failure'));

  await expect(cache.saveCache('s1', [hello], { machineId })).rejects.toMatchObject({
    message: 'Message cache write failed; physical key quarantined',
    cause: new Error('disk failure'),
  });
  // The old entry still lies in the store, as the rejected write never reached it, but the cache
  // can't know that and doesn't read the key.
  expect(await cache.peekCache('s1', machineId)).toBeNull();
  expect(await cache.loadCache('s1', machineId)).toBeNull();
  await cache.saveCache('s1', [hello], { machineId });
  expect((await cache.peekCache('s1', machineId))?.messages).toHaveLength(1);
});

test('a write that cannot be taken back quarantines its key', async () => {
  const { store, next } = createSteppedStore();
  const cache = createMessageCache(store);
  let ownsCommit = true;
  const saved = cache.saveCache('s1', [hello], { machineId, ownsCommit: () => ownsCommit });
  const failure = expect(saved).rejects.toThrow(
    'Message cache compensation failed; physical key quarantined',
  );
  await (await next('getItem')).pass();
  const write = await next('setItem');
  ownsCommit = false;
  await write.pass();
  await (await next('removeItem')).fail();
  await failure;
  // Answers without a store call. If the quarantined key were read, the stepped store would leave
  // this peek waiting for good.
  expect(await cache.peekCache('s1', machineId)).toBeNull();
});

test('draining waits for the writes that are under way', async () => {
  const { store, next } = createSteppedStore();
  const cache = createMessageCache(store);
  const saved = cache.saveCache('s1', [hello]);
  const settled = vi.fn();
  const drained = cache.drainMessageCacheWrites().then(settled);
  await (await next('getItem')).pass();
  const write = await next('setItem');
  expect(settled).not.toHaveBeenCalled();
  await write.fail();
  await expect(saved).rejects.toThrow();
  await drained;
});

test('clearing a session reaches its entries of every machine, one that is being saved, and its projections', async () => {
  const store = createMemoryAsyncStore();
  const cache = createMessageCache(store);
  saveMobileProjection(machineId, 's1', { artifacts: ['file'] });
  await cache.saveCache('s1', [hello], { machineId: 'desktop' });
  await cache.saveCache('s2', [hello], { machineId });
  // Not awaited: its entry may be missing from the store's list when the clear asks for it, so the
  // clear must find the key in the queue and line up its removal behind the write.
  const saved = cache.saveCache('s1', [hello], { machineId });
  await cache.clearCache('s1');
  await saved;
  expect(await store.getAllKeys()).toEqual([keyOf('s2')]);
  expect(loadMobileProjection(machineId, 's1')).toBeNull();
});

test('an idle moment after a save evicts the entries used longest ago, also those of earlier runs', async () => {
  const store = createMemoryAsyncStore();
  await store.setItem('theme', 'not an entry');
  // Written past the cache, which must measure them first. Together they hold about 3.2 million
  // characters; removing day1 leaves 2.4 million and day2 1.6 million, which is below the target
  // of 2,097,152, so day3 and day4 stay.
  for (const day of [3, 1, 4, 2]) await store.setItem(keyOf(`day${day}`), entryText(day, 800_000));
  const cache = createMessageCache(store);
  await cache.saveCache('today', [hello], { machineId });
  await vi.runAllTimersAsync();
  await vi.waitFor(async () =>
    expect(await store.getAllKeys()).toEqual(['theme', keyOf('day3'), keyOf('day4'), keyOf('today')]),
  );
});

test('an entry that was touched after it was chosen for eviction is spared', async () => {
  const store = createMemoryAsyncStore();
  const cache = createMessageCache(store);
  for (const [index, id] of ['oldest', 'older', 'newest'].entries()) {
    vi.setSystemTime(index);
    await cache.saveCache(id, [hello], { machineId });
  }
  // Evicts nothing at this size, but measures the store, so that the next call can choose its
  // entries before the touch has finished.
  await cache.evictIfNeeded();
  // With a target of 0 the total never falls below it, so the loop tries every entry and only a
  // changed size record can spare one.
  const evicted = cache.evictIfNeeded({ maxBytes: 0, targetBytes: 0 });
  const touched = cache.touchCache('older', machineId);
  await Promise.all([evicted, touched]);
  expect(await store.getAllKeys()).toEqual([keyOf('older')]);
});
