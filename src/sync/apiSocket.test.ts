/*
 * Runs an ApiSocket against a real local server that is started anew for each test, with only the
 * token renewal mocked. Most tests begin with `signIn`, then change the token, the account or the
 * connection and check what the server and the listeners saw. An `echo` call often serves as a
 * barrier: messages on one connection keep their order, so its answer shows that whatever the
 * server sent before has arrived.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AuthExpiredError } from '@/auth/refreshExchange';
import { ApiSocket } from './apiSocket';
import { missingMethods } from './socket/missingMethods';
import { sessionWakeGate } from './socket/sessionWakeGate';
import type { PushSource } from './socket/socketEvents';
import { accessToken, startTestServer, type TestServer } from './socket/testServer.fixture';
import type { SocketStatus } from './store/types';

const { forceRefresh } = vi.hoisted(() => ({ forceRefresh: vi.fn() }));
vi.mock('@/auth/tokenRefresh', () => ({ forceRefresh }));

/**
 * Two tokens of one account and one of another, since a connection may outlive a new token but not
 * a change of account.
 */
const first = accessToken('ada', 1);
const second = accessToken('ada', 2);
const another = accessToken('grace');

let server: TestServer;
let api: ApiSocket;

beforeEach(async () => {
  // Unless a test says otherwise, a renewal brings no new token.
  forceRefresh.mockReset().mockResolvedValue(null);
  server = await startTestServer();
  api = new ApiSocket();
});

afterEach(async () => {
  api.disconnect();
  await server.close();
});

/**
 * Resolves at once if the status already holds, because a new listener is told the current status
 * right away.
 */
function reached(status: SocketStatus): Promise<void> {
  return new Promise((resolve) => {
    const end = api.onStatusChange((current) => {
      if (current !== status) return;
      // That first call comes before `end` has its value, and using it then would throw. The
      // microtask runs after the assignment.
      queueMicrotask(() => end());
      resolve();
    });
  });
}

async function signIn(token = first) {
  // Asked for before connecting, so that the connection can't be missed.
  const client = server.nextClient();
  api.initialize({ endpoint: server.endpoint, token });
  await reached('connected');
  return client;
}

test('connects as the signed-in user and notifies everyone who must catch up', async () => {
  const statuses: SocketStatus[] = [];
  const caughtUp = vi.fn();
  api.onStatusChange((status) => statuses.push(status));
  // Throws on purpose: the listener registered after it must still be called.
  api.onReconnected(() => {
    throw new Error('a broken screen');
  });
  api.onReconnected(caughtUp);

  await signIn();

  expect(server.handshakes).toEqual([
    { token: first, clientType: 'user-scoped', rpcCompression: [], pushCompression: [], platform: 'web' },
  ]);
  // The first entry is the status at the time of registering, before the sign-in.
  expect(statuses).toEqual(['disconnected', 'connecting', 'connected']);
  expect(caughtUp).toHaveBeenCalledOnce();
  expect(api.getConnectionDetail()).toMatchObject({ status: 'connected', enabled: true, downSince: null });

  api.disconnect();
  expect(api.getConnectionDetail()).toMatchObject({ enabled: false, lastError: null, nextRetryAt: null });
});

test('listeners for a new connection may wake sessions and call missing operations again', async () => {
  // Leaves a remembered refusal and a finished wake behind. The new connection must have reset
  // both by the time its listeners run, since the listener below asks for them at once.
  missingMethods.noteFailure('m', 'x', new Error('Unknown method'));
  await sessionWakeGate.wake('s', async () => {});
  const wake = vi.fn(async () => {});
  const refusals: unknown[] = [];
  api.onReconnected(() => {
    refusals.push(missingMethods.recall('m', 'x'));
    void sessionWakeGate.wake('s', wake);
  });
  await signIn();
  expect(refusals).toEqual([undefined]);
  expect(wake).toHaveBeenCalledOnce();
});

test('falls back to polling where a proxy refuses web sockets', async () => {
  await server.close();
  // Assigned to the shared variable, so that `afterEach` closes this server too.
  server = await startTestServer({ transports: ['polling'] });
  await signIn();
  expect(api.socket?.io.engine.transport.name).toBe('polling');
});

// The configurations are functions because the table is built before `beforeEach` has started a
// server.
test.each([
  ['a blank token', () => ({ endpoint: server.endpoint, token: ' ' })],
  ['an unusable server', () => ({ endpoint: 'nowhere', token: first })],
])('%s closes the connection', async (_case, config) => {
  await signIn();
  api.initialize(config());
  expect(api.socket).toBeNull();
  expect(api.getConnectionDetail()).toMatchObject({ status: 'disconnected', enabled: false });
});

const signInWith = (token: string) => api.initialize({ endpoint: server.endpoint, token });
const carryOnWith = (token: string) => api.updateToken(token);

// The last column counts the handshakes: 1 means that the connection stayed, 2 that it was
// reopened.
test.each([
  ['stays when the server accepts the new token', signInWith, second, { ok: true }, 1],
  ['is reopened when the server refuses the new token', carryOnWith, second, { error: 'no' }, 2],
  ['is reopened for another account', signInWith, another, { ok: true }, 2],
  ["is reopened for another account's token", carryOnWith, another, { ok: true }, 2],
])('the connection %s', async (_case, change, token, answer, connections) => {
  const client = await signIn();
  const updates: unknown[] = [];
  // Another account's token is not sent as an update, so there the disconnect is what ends the
  // wait.
  const settled = new Promise<void>((resolve) => {
    client.on('auth:update', (payload, acknowledge) => {
      updates.push(payload);
      acknowledge(answer);
      resolve();
    });
    client.on('disconnect', () => resolve());
  });
  const announced = new Promise((resolve) => api.onServerCapabilities(resolve));
  // Announced before the token changes, so that the client knows it may send `auth:update`. The 7
  // is dropped, since it isn't text.
  client.emit('server:capabilities', { capabilities: ['auth.update.v1', 7] });
  expect(await announced).toEqual(new Set(['auth.update.v1']));

  // Waited for only where a second connection is due, as none would come otherwise.
  const nextClient = connections === 2 ? server.nextClient() : null;
  change(token);
  await settled;
  await nextClient;
  await reached('connected');
  await api.emitWithAck('echo', {});

  expect(updates).toEqual(token === second ? [{ token }] : []);
  expect(server.handshakes).toHaveLength(connections);
  // A connection that stayed has only its first handshake, with the old token. The new one went
  // over in the update.
  expect(server.handshakes.at(-1)).toMatchObject({ token: connections === 2 ? token : first });
});

test('a refused token is renewed', async () => {
  server.refusedTokens.add(first);
  forceRefresh.mockResolvedValue({ accessToken: second });
  await signIn();
  expect(server.handshakes.map(({ token }) => token)).toEqual([first, second]);
});

test('a renewal that outlives its connection does not touch the next one', async () => {
  let renew = (_credentials: { accessToken: string }) => {};
  forceRefresh.mockReturnValue(
    new Promise((resolve) => {
      // The promise runs this when it is created, so `renew` is the real one from here on and the
      // test decides when the renewal ends.
      renew = resolve;
    }),
  );
  const client = await signIn();
  client.emit('token:near-expiry');
  // Once this is answered, the event before it has been handled and the renewal has begun.
  await api.emitWithAck('echo', {});
  expect(forceRefresh).toHaveBeenCalledOnce();

  await signIn(another);
  const { socket } = api;
  renew({ accessToken: second });
  await api.emitWithAck('echo', {});
  // The same socket object: the late token belongs to the earlier account and must not reopen this
  // connection.
  expect(api.socket).toBe(socket);
});

test('an ended sign-in keeps the connection closed until a new token comes', async () => {
  server.refusedTokens.add(first);
  forceRefresh.mockRejectedValue(new AuthExpiredError('refresh_token_revoked'));
  api.initialize({ endpoint: server.endpoint, token: first });
  // Waited for first, because `disconnected` could also match the status from before the attempt.
  await reached('error');
  await reached('disconnected');

  api.connect();
  // The same token again doesn't lift the block, nor does `connect`. Only the new token further
  // down does.
  api.initialize({ endpoint: server.endpoint, token: first });
  expect(api.socket).toBeNull();
  expect(api.getConnectionDetail()).toMatchObject({
    status: 'disconnected',
    enabled: true,
    authExpired: true,
  });
  await expect(api.waitUntilConnected()).rejects.toThrow('Authentication expired');

  api.updateToken(second);
  await reached('connected');
  expect(api.getConnectionDetail()).toMatchObject({ status: 'connected', authExpired: false });
  api.markAuthExpired('request-401');
  // A sign-in with another account's token lifts the block as well.
  await signIn(another);
});

test('a pushed event counts only for the connection and the account that it came for', async () => {
  let account = 0;
  api.bindPaneIdentityEpoch(() => account);
  const received: [unknown, PushSource | undefined][] = [];
  const delivered = () =>
    new Promise<PushSource | undefined>((resolve) => {
      // Registering again replaces the earlier handler. Otherwise 'second' would be received
      // twice.
      api.onMessage('update', (payload, source) => {
        received.push([payload, source]);
        resolve(source);
      });
    });

  let delivery = delivered();
  let client = await signIn();
  client.emit('update', 'first');
  const source = await delivery;
  expect(source?.current()).toBe(true);

  account = 1;
  client.emit('update', 'for the earlier account');
  // The event has arrived by now but was not passed on, as the account number had changed from 0
  // to 1 since the connection was made.
  await api.emitWithAck('echo', {});
  expect(source?.current()).toBe(false);

  const next = server.nextClient();
  api.disconnect();
  api.connect();
  client = await next;
  delivery = delivered();
  client.emit('update', 'second');
  const renewed = await delivery;
  expect(renewed?.current()).toBe(true);
  // A new connection doesn't revive the source of an earlier one.
  expect(source?.current()).toBe(false);

  client.conn.close();
  await reached('disconnected');
  expect(renewed?.current()).toBe(false);
  // Needs no connection: it reaches the handler although the socket is down.
  api.dispatchLocalMessage('update', 'from the host');
  expect(received.map(([payload]) => payload)).toEqual(['first', 'second', 'from the host']);
});

test('an answer for the earlier account is never returned, and the next account gets its connection', async () => {
  let account = 0;
  api.bindIdentityEpoch(() => account);
  const client = await signIn();
  const guard = api.captureIdentityGuard();
  // Keeps the acknowledgement back until the account has changed, so the answer comes over a
  // working connection but for the wrong account.
  const requested = new Promise<() => void>((resolve) =>
    client.on('rpc-call', (_call, acknowledge) => resolve(acknowledge)),
  );
  const late = vi.fn();
  const answer = api.emitWithAck('rpc-call', {});
  api.emitWithOptionalAck('rpc-call', {}, late);
  const acknowledge = await requested;
  account = 1;
  acknowledge();
  await expect(answer).rejects.toThrow('RPC source retired during acknowledgement');

  // Closes the connection, so calls fail at once until `connect` opens one for the new account.
  api.identityChanged();
  await expect(api.emitWithAck('echo', {})).rejects.toThrow('Socket not connected');
  expect(guard).toThrow('Submission identity changed');
  expect(late).not.toHaveBeenCalled();
  expect(api.emitVolatile('echo', {})).toBe(false);

  api.connect();
  await reached('connected');
  expect(await api.emitWithAck('echo', 'there')).toBe('there');
});
