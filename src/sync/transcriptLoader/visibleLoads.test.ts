import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import * as messageCache from '../cache/messageCache';
import type { MessageCacheEntry } from '../cache/messageCacheEntry';
import { storage } from '../store/storage';
import { sessionRow, textRecord } from '../store/testRecords.fixture';
import type { IncomingSession } from '../store/types';
import { cancelMessageJump, requestMessageJump } from '../transcript/jumps/messageJump';
import {
  addLiveSubscriber,
  addTranscriptList,
  removeLiveSubscriber,
} from '../transcript/loadRules/liveSubscription';
import { normalizedOf, parsedChronological } from '../transcript/records/persistedRows';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { openLoading, WINDOWS } from './loading.fixture';

vi.mock('@/track/tracking', () => ({ trackEvent: vi.fn() }));

const cacheReads = requestsByHand<[sessionId: string, machineId?: string], MessageCacheEntry | null>();
vi.spyOn(messageCache, 'peekCache').mockImplementation(cacheReads.ask);
vi.spyOn(messageCache, 'touchCache').mockResolvedValue();

const RELOAD = { force: true, silent: true, preserveViewport: true };
const update = (change: Partial<IncomingSession>) =>
  storage.getState().applySessions([{ ...sessionRow(), ...change }]);

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: 100_000 });
  cacheReads.waiting.length = 0;
});
afterEach(() => {
  vi.useRealTimers();
  cancelMessageJump('a');
  removeLiveSubscriber('a');
});

test.each([
  ['10 s later is fresh', 10_000, {}, 0],
  ['16 s later is not', 16_000, {}, 1],
  ['is read again when the list shows something newer', 10_000, { updatedAt: Date.UTC(2031, 0, 1) }, 1],
  ['is read again when the list shows another reply', 10_000, { lastReplyTurnId: 'turn' }, 1],
])('a transcript that is opened again %s', async (_, laterMs, change, requests) => {
  const { loading, say, calls } = openLoading({ capabilities: [] });
  say('hello');
  await loading.loadVisibleSessionMessages('a');
  const before = calls().length;
  vi.setSystemTime(100_000 + laterMs);
  update(change);
  await loading.loadVisibleSessionMessages('a');
  expect(calls().length - before).toBe(requests);
});

test('requests for a session while it loads share one load, and at most one more', async () => {
  const { loading, say, hold, answer, calls, shown, texts } = openLoading({ capabilities: [] });
  say('hello');
  hold();
  const opened = loading.loadVisibleSessionMessages('a');
  const joined = loading.loadVisibleSessionMessages('a');
  const reloaded = loading.loadVisibleSessionMessages('a', RELOAD);
  const forced = loading.loadVisibleSessionMessages('a', { force: true, preserveViewport: true });
  await settled();
  expect(calls()).toHaveLength(1);
  await answer();
  await Promise.all([opened, joined]);
  expect([calls().length, shown().isSyncing]).toEqual([2, true]);
  say('news');
  await answer();
  await Promise.all([reloaded, forced]);
  expect([calls().length, shown().isSyncing, texts()]).toEqual([2, false, ['hello', 'news']]);
});

test('a session that moves to another machine is loaded from there', async () => {
  const { loading, say, hold, answer, machine, shown, texts } = openLoading({ capabilities: [] });
  storage.getState().applyDaemonInfo('other', { version: '1', capabilities: [] });
  const stop = storage.subscribe((state, previous) => loading.transcriptIdentityChanged(previous, state));
  addLiveSubscriber('a');
  say('hello');
  hold();
  const opened = loading.loadVisibleSessionMessages('a');
  const waitsBehind = loading.loadVisibleSessionMessages('a', RELOAD);
  await settled();
  update({ metadata: { path: '/work', host: 'desk', machineId: 'other' } });
  await settled();
  expect(machine.requests.waiting).toHaveLength(2);
  await answer();
  await Promise.all([opened, waitsBehind]);
  expect([texts(), shown().isSyncing, machine.requests.waiting.length]).toEqual([[], true, 1]);
  await answer();
  expect([texts(), shown().isSyncing]).toEqual([['hello'], false]);
  stop();
});

test.each([
  [
    'another account is signed in',
    () => storage.setState(({ profile }) => ({ profile: { ...profile, id: 'other' } })),
  ],
  [
    'it moves to another machine',
    () => update({ metadata: { path: '/work', host: 'desk', machineId: 'other' } }),
  ],
])('what is still on its way for a session is dropped when %s', async (_, change) => {
  const { loading, say, hold, answer, texts } = openLoading();
  const stop = storage.subscribe((state, previous) => loading.transcriptIdentityChanged(previous, state));
  say('hello');
  await loading.loadVisibleSessionMessages('a');
  hold();
  say('news');
  const latest = loading.loadLatestMessages('a');
  await settled();
  expect(loading.transcriptSyncRunner.state('a').phase).toBe('first_painted');
  change();
  expect(loading.transcriptSyncRunner.state('a').phase).toBe('closed');
  await answer();
  expect([await latest, texts()]).toEqual([false, ['hello']]);
  stop();
});

test('a session that is not known can’t be loaded', async () => {
  const { loading, calls } = openLoading();
  await loading.loadVisibleSessionMessages('gone');
  expect(storage.getState().sessionMessages.get('gone')).toMatchObject({
    isLoaded: true,
    relayError: 'session_not_found',
  });
  expect(calls()).toEqual([]);
});

describe('messages from the device', () => {
  const cached: MessageCacheEntry = {
    messages: [{ id: 'cached', seq: 1, createdAt: 1, role: 'user', text: 'cached' }],
    meta: { lastAccessedAt: 1, maxSeq: 1, hasOlderMessages: true },
  };
  const read = async () => {
    cacheReads.next().answer(cached);
    await settled();
  };

  test('are shown until the machine answers, and no longer', async () => {
    const { loading, say, hold, answer, shown, texts } = openLoading();
    say('hello');
    hold();
    void loading.loadVisibleSessionMessages('a');
    await read();
    expect([texts(), shown().isCachePlaceholder, shown().isLoaded]).toEqual([['cached'], true, false]);
    expect(await loading.loadOlderMessages('a')).toBe(false);
    await answer();
    expect([texts(), shown().isCachePlaceholder, shown().isLoaded]).toEqual([['hello'], false, true]);
  });

  test('are left out when the machine was faster', async () => {
    const { loading, hold, answer, texts } = openLoading();
    hold();
    void loading.loadVisibleSessionMessages('a');
    await settled();
    await answer();
    await read();
    expect(texts()).toEqual([]);
  });

  test('are left out when live ones came meanwhile', async () => {
    const { loading, hold, texts } = openLoading();
    hold();
    void loading.loadVisibleSessionMessages('a');
    storage.getState().upsertSessionMessages('a', [textRecord(1)]);
    await read();
    expect(texts()).toEqual(['r1']);
  });

  test('are what is left when the machine can’t be reached', async () => {
    const { loading, hold, fail, shown, texts } = openLoading();
    hold();
    void loading.loadVisibleSessionMessages('a');
    await settled();
    await fail();
    await read();
    expect([texts(), shown().relayError]).toEqual([['cached'], 'load_failed']);
  });
});

test('a load that a jump defers follows when the jump has ended', async () => {
  const { loading, say, texts } = openLoading();
  const detach = loading.attachTranscripts();
  say('hello');
  requestMessageJump('a', 'm');
  await loading.loadVisibleSessionMessages('a');
  expect(texts()).toEqual([]);
  cancelMessageJump('a');
  await settled();
  expect(texts()).toEqual(['hello']);
  detach();
});

describe('with a cursor', () => {
  test('a session with announced news is opened with one page, and then requests only what follows', async () => {
    const { loading, say, calls, texts } = openLoading();
    const detach = loading.attachTranscripts();
    say('hello');
    loading.onSessionDirtyHint('a', { rev: 1 });
    loading.onSessionVisible('a');
    addLiveSubscriber('a');
    await settled();
    expect([calls().length, texts()]).toEqual([1, ['hello']]);
    say('news');
    await loading.loadVisibleSessionMessages('a', { force: true });
    await settled();
    expect(texts()).toEqual(['hello', 'news']);
    expect(calls()[1]).toMatchObject({ params: { afterSeq: 1, expectedEpoch: 1 } });
    expect(calls()).toHaveLength(2);
    detach();
  });

  test('live messages that overtook their page are read again', async () => {
    const { loading, say, hold, answer, texts } = openLoading();
    const hello = say('hello');
    addLiveSubscriber('a');
    hold();
    void loading.loadVisibleSessionMessages('a');
    await settled();
    const late = say('late') ?? expect.fail('the row is new');
    const records = normalizedOf(parsedChronological([late], 'oldest-first'));
    storage.getState().upsertSessionMessages('a', records);
    await answer({ messages: [hello], rev: 1, headSeq: 1 });
    await answer();
    expect(texts()).toEqual(['hello', 'late']);
  });

  test('an empty transcript is loaded again when the list shows that it has grown', async () => {
    const lists = requestsByHand<[], void>();
    const { loading, say, hold, answer, machine, calls, texts } = openLoading({ refreshSessions: lists.ask });
    addLiveSubscriber('a');
    hold();
    void loading.loadVisibleSessionMessages('a');
    await settled();
    await answer({ rev: null });
    machine.answersAtOnce = true;
    const refresh = async () => {
      loading.refreshOpenSessionMessages('app-active');
      loading.refreshOpenSessionMessages('app-active');
      expect(lists.waiting).toHaveLength(1);
      lists.next().answer();
      await settled();
    };
    await refresh();
    expect(calls()).toHaveLength(1);
    say('hello');
    update({ seq: 2 });
    await refresh();
    expect([calls().length, texts()]).toEqual([2, ['hello']]);
  });
});

test.each([
  ['leads to its end', true, false],
  ['leaves a reader where they are', false, true],
])('following a session again %s', async (_, isFollowing, staysBehind) => {
  const { loading, shown } = openLoading({
    capabilities: [...WINDOWS, 'session-message-anchor.v1'],
    rows: 2000,
  });
  const detach = loading.attachTranscripts();
  const leave = addTranscriptList('a', { isFollowing: () => isFollowing });
  await loading.loadVisibleSessionMessages('a');
  await loading.loadMessagesAround('a', 'a-695');
  addLiveSubscriber('a');
  await settled();
  expect(shown().hasNewerMessages).toBe(staysBehind);
  leave();
  detach();
});
