import { beforeEach, expect, test, vi } from 'vitest';
import type { LocalDaemonEvent } from '@/platform/localDaemonEvents';
import { presenceNow, resetPresenceClockForTests } from '@/sync/machines/machinePresence';
import { sessionRow } from '../store/testRecords.fixture';
import { addLiveSubscriber, removeLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { liveEngine } from './liveEngine.fixture';
import { handleDaemonSubscriberReady, SyncLocalEventBridge } from './localEventBridge';

const app = vi.hoisted(() => ({ listeners: new Set<(active: boolean) => void>() }));

vi.mock('@/platform/appState', () => ({
  watchAppState: (listener: (active: boolean) => void) => {
    app.listeners.add(listener);
    return () => app.listeners.delete(listener);
  },
}));

type Handler = (event: LocalDaemonEvent) => void;

let engine: ReturnType<typeof liveEngine>;

beforeEach(() => {
  engine = liveEngine();
  engine.addSessions([sessionRow()]);
});

/** A bridge in the desktop host, all of whose listeners the host has confirmed. */
async function registered() {
  const handlers = new Map<string, Handler>();
  const bridge = new SyncLocalEventBridge(engine.sync, (name, handler) => {
    handlers.set(name, handler);
    return () => handlers.delete(name);
  });
  bridge.register(true);
  await settled();
  return {
    bridge,
    handlers,
    async emit(name: string, payload: unknown): Promise<string[]> {
      handlers.get(name)?.({ payload });
      await settled();
      return engine.takeCalls();
    },
  };
}

const ofA = (change: object) => ({ sessionId: 'a', ...change });
const message = { id: 'r9', createdAt: 9, role: 'assistant', text: 'Hello' };

test.each<[string, object, string[]]>([
  ['local-session:pending-queue', ofA({}), ['invalidatePendingQueue a']],
  [
    'local-session:state-update',
    ofA({ agentState: null }),
    ['applySessions a', 'invalidatePendingQueue a', 'reloadSessionMessages a'],
  ],
  ['local-session:state-update', ofA({ agentState: '{' }), []],
  ['local-session:metadata-update', { sessionId: 'b', metadata: '{}' }, ['sessionsSync']],
  ['local-session:session-upsert', { session: sessionRow({ seq: 0 }) }, ['applySessions a']],
  [
    'local-session:message-appended',
    ofA({ message: {} }),
    ['reloadSessionMessages a', 'invalidatePendingQueue a'],
  ],
  [
    'local-session:message-appended',
    ofA({ message }),
    ['upsertSessionMessages r9', 'reloadSessionMessages a', 'invalidatePendingQueue a'],
  ],
  ['local-session:message-appended', { sessionId: 'b', message }, []],
  ['local-session:subagents-updated', ofA({}), ['sessionsSync']],
  ['local-session:subagents-updated', ofA({ kind: 'updated' }), []],
  ['local-host-event', { type: 'background-task-updated' }, ['sessionsSync']],
  ['local-daemon:subscriber-ready', {}, ['refreshMachines', 'sessionsSync']],
])('%s with %j', async (name, payload, calls) => {
  const { emit, bridge } = await registered();
  addLiveSubscriber('a');
  expect(await emit(name, payload)).toEqual(calls);
  removeLiveSubscriber('a');
  bridge.dispose();
});

test('a disposed bridge handles no events, and ends listeners that are confirmed late', async () => {
  const { bridge, handlers, emit } = await registered();
  const late = new Map(handlers);
  bridge.dispose();
  expect(handlers.size).toBe(0);
  for (const notify of app.listeners) notify(true);
  late.get('local-session:pending-queue')?.({ payload: ofA({}) });
  expect(await emit('local-session:pending-queue', ofA({}))).toEqual([]);

  const confirmations = requestsByHand<[name: string, handler: Handler], () => void>();
  const slow = new SyncLocalEventBridge(engine.sync, confirmations.ask);
  const end = vi.fn();
  const listening = slow.listen('any', () => {});
  slow.dispose();
  confirmations.next().answer(end);
  (await listening)();
  expect(end).toHaveBeenCalledOnce();
});

test('a listener that the host refuses prevents only those after it in its group', async () => {
  const names: string[] = [];
  const bridge = new SyncLocalEventBridge(engine.sync, async (name) => {
    names.push(name);
    if (name === 'local-session:dirty') throw new Error('refused');
    return () => {};
  });
  bridge.register(true);
  bridge.register(true);
  await settled();
  expect(names.sort()).toEqual([
    'local-daemon:subscriber-ready',
    'local-host-event',
    'local-session:dirty',
    'local-session:pending-queue',
    'local-session:state-update',
  ]);
  bridge.dispose();
});

test('without a daemon on the device only the app’s own state is watched', async () => {
  resetPresenceClockForTests();
  const listen = vi.fn();
  const bridge = new SyncLocalEventBridge(engine.sync, listen);
  bridge.register(false);
  for (const emit of app.listeners) emit(false);
  expect(presenceNow(Date.now() + 60_000)).toBeLessThan(Date.now() + 1);
  for (const emit of app.listeners) emit(true);
  expect(engine.takeCalls()).toEqual(['onAppBecameActive']);
  expect(listen).not.toHaveBeenCalled();
  bridge.dispose();
});

test('a daemon that is back is asked for its capabilities and its sessions', async () => {
  const hello = vi.fn(async () => {});
  handleDaemonSubscriberReady(engine.sync, 'm', hello);
  await settled();
  expect(hello).toHaveBeenCalledExactlyOnceWith('m');
  expect(engine.takeCalls()).toEqual(['sessionsSync']);
});
