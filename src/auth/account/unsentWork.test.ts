import { beforeEach, expect, test, vi } from 'vitest';
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import { configureMobileCacheScope, resetMobileCacheScope } from '@/sync/cache/cacheScope';
import { forgetKeptComposers, keepComposer } from '@/sync/cache/keptComposers';
import { composed, openOutbox } from '@/sync/outbox/outbox.fixture';
import { saveSessionDrafts, saveUnsentText } from '@/sync/settings/persistence';
import { storage } from '@/sync/store/storage';
import { addTodo } from '@/sync/todos/todoOps';
import { settleUnsentWork } from './unsentWork';

const services = vi.hoisted(() => ({ isOnline: false, queue: vi.fn() }));
vi.mock('@/sync/ops/messageQueue', () => ({ sessionQueueList: services.queue }));
vi.mock('@/sync/sync', () => ({ sync: { findCanonicalUserMessageIds: async () => ['in the transcript'] } }));
vi.mock('@/sync/api/apiKv', () => ({
  kvList: async () => ({ items: [] }),
  kvGet: async () => {
    if (!services.isOnline) throw new TypeError('Failed to fetch');
    return null;
  },
  kvMutate: async () => ({ success: true, results: [] }),
}));

beforeEach(async () => {
  services.isOnline = false;
  defaultKeyValueStore.clearAll();
  configureMobileCacheScope('https://one.example', 'ann');
  openOutbox().endOutbox();
  await forgetKeptComposers();
  services.queue.mockReset().mockResolvedValue([{ id: 'queued' }]);
});

const leave = (sessionId: string, id: string) => saveUnsentText({ sessionId, id, text: id, keptAt: 0 });

test('what can be sent before a sign-out is, and what has arrived without an answer is not counted as lost', async () => {
  expect(await settleUnsentWork()).toEqual({ messages: 0, todos: 0 });
  expect(services.queue).not.toHaveBeenCalled();

  for (const id of ['queued', 'in the transcript', 'lost']) leave('a', id);
  await addTodo('offline');
  expect(await settleUnsentWork()).toEqual({ messages: 1, todos: 1 });
  services.isOnline = true;
  expect(await settleUnsentWork()).toEqual({ messages: 1, todos: 0 });
});

test('after an expired sign-in its half-written messages and unsent todos count', async () => {
  await addTodo('offline');
  resetMobileCacheScope();
  saveSessionDrafts({ a: 'a letter', c: ' ' });
  expect(await settleUnsentWork()).toEqual({ messages: 1, todos: 1 });

  for (const id of ['a', 'd'])
    await keepComposer(id, () => JSON.stringify({ attachments: [{ id: 'file' }] }));
  await keepComposer('e', () => JSON.stringify({ attachments: [], images: [], goalMode: true }));
  expect(await settleUnsentWork()).toEqual({ messages: 2, todos: 1 });
});

test('a message for which the device had no room is counted as well', async () => {
  const failed = { id: 'm', state: 'failed', payload: composed('m') } as const;
  storage.setState({ sessionSubmissions: new Map([['a', [failed]]]) });
  expect(await settleUnsentWork()).toEqual({ messages: 1, todos: 0 });
});

test('a computer that gives no answer holds up the sign-out for a moment only', async () => {
  vi.useFakeTimers();
  leave('a', 'unknown');
  services.queue.mockReturnValue(new Promise(() => {}));
  const settling = settleUnsentWork();
  await vi.advanceTimersByTimeAsync(3_000);
  expect(await settling).toEqual({ messages: 1, todos: 0 });
  vi.useRealTimers();
});
