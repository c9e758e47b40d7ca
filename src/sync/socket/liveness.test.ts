import { once } from 'node:events';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiSocket } from '../apiSocket';
import type { SocketStatus } from '../store/types';
import { accessToken, startTestServer, type TestServer } from './testServer.fixture';

const app = vi.hoisted(() => ({
  isActive: true,
  platform: 'web',
  setActive: (_active: boolean) => {},
  storedToken: null as string | null,
  forceRefresh: vi.fn(),
}));
vi.mock('@/platform/appState', () => ({
  isAppActive: () => app.isActive,
  watchAppState: (listener: (active: boolean) => void) => {
    app.setActive = listener;
    return () => {};
  },
}));
vi.mock('@/platform/runningApp', async (load) => ({
  ...(await load<typeof import('@/platform/runningApp')>()),
  platformName: () => app.platform,
}));
vi.mock('@/auth/tokenRefresh', () => ({ forceRefresh: app.forceRefresh }));
vi.mock('@/auth/tokenStorage', () => ({
  TokenStorage: { peekCredentials: () => app.storedToken && { accessToken: app.storedToken } },
}));

const first = accessToken('ada', 1);
const second = accessToken('ada', 2);

let server: TestServer;
let api: ApiSocket;

beforeEach(async () => {
  Object.assign(app, { isActive: true, platform: 'web', storedToken: null });
  app.forceRefresh.mockReset().mockResolvedValue(null);
  // The connection runs on real traffic; only waits and dates are the test's.
  vi.useFakeTimers({
    toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
    now: 1_000_000_000,
  });
  server = await startTestServer();
  api = new ApiSocket();
  api.initialize({ endpoint: server.endpoint, token: first });
  await reached('connected');
});

afterEach(async () => {
  api.disconnect();
  await server.close();
  vi.useRealTimers();
});

function reached(status: SocketStatus): Promise<void> {
  return new Promise((resolve) => {
    const end = api.onStatusChange((current) => {
      if (current !== status) return;
      queueMicrotask(() => end());
      resolve();
    });
  });
}

/** Everything that was sent before has been answered when this completes, and it counts as no traffic. */
async function settle(): Promise<void> {
  await api.socket?.emitWithAck('echo', {});
}

async function nextPing(): Promise<void> {
  const [client] = await server.io.fetchSockets();
  const socket = client && server.io.sockets.sockets.get(client.id);
  if (socket) await once(socket, 'ping');
}

test('a silent connection is pinged, and kept when it answers', async () => {
  vi.advanceTimersByTime(30_000);
  await settle();
  expect(server.pings).toBe(0);
  vi.advanceTimersByTime(10_000);
  await settle();
  vi.advanceTimersByTime(30_000);
  await settle();
  expect(server.pings).toBe(1);
  expect(server.handshakes).toHaveLength(1);
});

test('a dead connection is replaced under the same socket object, with the newest token', async () => {
  const { socket } = api;
  const caughtUp = vi.fn();
  api.onReconnected(caughtUp);
  server.isMute = true;
  app.storedToken = second;

  const pinged = nextPing();
  vi.advanceTimersByTime(40_000);
  await pinged;
  const replaced = server.nextClient();
  vi.advanceTimersByTime(3_000);
  await replaced;
  await reached('connected');

  expect(api.socket).toBe(socket);
  expect(server.handshakes.map(({ token }) => token)).toEqual([first, second]);
  expect(caughtUp).toHaveBeenCalledOnce();
});

test('a probe says nothing about a connection that took the place of the probed one', async () => {
  app.platform = 'ios';
  server.isMute = true;
  const pinged = nextPing();
  api.reconnectNow();
  await pinged;
  app.setActive(false);
  vi.setSystemTime(Date.now() + 12_000);
  const reopen = api.socket && vi.spyOn(api.socket, 'connect');
  app.setActive(true);
  await reached('connected');
  expect(reopen).toHaveBeenCalledOnce();
});

test.each([
  ['web', 9_000, { pings: 0, connections: 1 }],
  ['web', 12_000, { pings: 1, connections: 1 }],
  ['web', 36_000, { pings: 0, connections: 2 }],
  ['ios', 12_000, { pings: 0, connections: 2 }],
  ['android', 12_000, { pings: 1, connections: 1 }],
])('on %s, %i ms in the background', async (platform, awayMs, expected) => {
  app.platform = platform;
  app.setActive(false);
  vi.advanceTimersByTime(awayMs);
  app.setActive(false);
  app.setActive(true);
  await reached('connected');
  await settle();
  expect({ pings: server.pings, connections: server.handshakes.length }).toEqual(expected);
});

test('repeated taps on "reconnect" count once', async () => {
  for (const pauseMs of [0, 1_000, 600]) {
    vi.advanceTimersByTime(pauseMs);
    api.reconnectNow();
    await settle();
  }
  expect(server.pings).toBe(2);
});

test('an opened notification has only a quiet connection probed', async () => {
  vi.advanceTimersByTime(2_000);
  api.verifyTransport('push-open');
  await settle();
  expect(server.pings).toBe(0);
  vi.advanceTimersByTime(3_000);
  api.verifyTransport('push-open');
  api.verifyTransport('push-open');
  await settle();
  expect(server.pings).toBe(1);
});

test('a call that needs a working connection gets a new one in place of a dead one', async () => {
  server.isMute = true;
  vi.advanceTimersByTime(5_000);
  const pinged = nextPing();
  const ready = api.ensureTransport('live-dial');
  await pinged;
  const replaced = server.nextClient();
  vi.advanceTimersByTime(1_500);
  await replaced;
  await reached('connected');
  vi.advanceTimersByTime(120);
  await ready;
  expect(server.handshakes).toHaveLength(2);
});

test('after the server has ended the connection the app comes back by itself', async () => {
  server.io.disconnectSockets();
  await reached('disconnected');
  const { nextRetryAt, lastErrorKind } = api.getConnectionDetail();
  expect(lastErrorKind).toBe('server');
  expect((nextRetryAt ?? 0) - Date.now()).toBeGreaterThanOrEqual(500);
  vi.advanceTimersByTime(1_000);
  await reached('connected');
  expect(api.getConnectionDetail()).toMatchObject({ attempt: 0, nextRetryAt: null, lastError: null });
});

test('a waiting call opens a closed connection, and learns when none can be had', async () => {
  api.disconnect();
  const wait = api.waitUntilConnected();
  await reached('connected');
  await vi.advanceTimersByTimeAsync(120);
  await wait;

  server.refusedTokens.add(first);
  server.io.disconnectSockets();
  await reached('disconnected');
  const failure = expect(api.waitUntilConnected(5_000)).rejects.toThrow('Socket not connected');
  // A clock that is set back doesn't prolong the wait.
  vi.setSystemTime(Date.now() - 3_600_000);
  await vi.advanceTimersByTimeAsync(5_200);
  await failure;
  api.initialize({ endpoint: server.endpoint, token: '' });
  await expect(api.waitUntilConnected()).rejects.toThrow('Server unavailable');
});

test('a recovery that still waits for the earlier account does not hold up the next one', async () => {
  server.refusedTokens.add(first);
  app.forceRefresh.mockReturnValue(new Promise(() => {}));
  server.io.disconnectSockets();
  await reached('disconnected');
  vi.advanceTimersByTime(1_000);
  await reached('error');
  api.reconnectNow();

  api.initialize({ endpoint: server.endpoint, token: accessToken('grace') });
  await reached('connected');
  server.io.disconnectSockets();
  await reached('disconnected');
  vi.advanceTimersByTime(1_000);
  await reached('connected');
});
