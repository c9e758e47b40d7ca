/*
 * Checks the platform's sockets as a client sees them: calls to machines and sessions, renames,
 * tokens, live streams, and what survives a restart. Before each test a platform is started and
 * one client connected, and afterwards the platform is ended, so the tests can count on a machine
 * at version 1. Requests are sent with an acknowledgement and their answers compared, while pushed
 * events are awaited by polling the list that the client collects.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  MACHINE_ID,
  SESSION_ID,
  startTestPlatform,
  type TestClient,
  type TestPlatform,
} from './testPlatform';

let running: TestPlatform;
let client: TestClient;

beforeEach(async () => {
  running = await startTestPlatform();
  client = await running.connect();
});
afterEach(() => running.end());

/**
 * `metadata` is a JSON text and not an object, and comes back as the same text. `expectedVersion`
 * is the version that the writer last saw.
 */
const rename = (metadata: string, expectedVersion: number) =>
  client.socket.emitWithAck('machine-update-metadata', {
    machineId: MACHINE_ID,
    metadata,
    expectedVersion,
  });

test('a machine and its sessions answer calls, without the parts that the client omits', async () => {
  const call = (method: string, rest = {}) =>
    client.socket.emitWithAck('rpc-call', { method, params: { a: 1, b: 2 }, ...rest });
  const echo = (scope: string, params: object) => ({ ok: true, result: { scope, params } });

  expect(await call(`${MACHINE_ID}:echo`)).toEqual(echo(MACHINE_ID, { a: 1, b: 2 }));
  // The echo returns the parameters, so the omitted `a` shows as missing from the answer.
  expect(await call(`${SESSION_ID}:echo`, { omit: ['params.a'] })).toEqual(echo(SESSION_ID, { b: 2 }));
  expect(await call(`${MACHINE_ID}:refuse`)).toEqual({ ok: false, error: 'Not today' });
  // A known machine without the method and an unknown scope give the client the same error.
  for (const unknown of [`${MACHINE_ID}:fly`, 'nowhere:echo']) {
    expect(await call(unknown)).toEqual({ ok: false, error: 'RPC method not available' });
  }
  expect(running.lines).toContain('The machine does not know the operation fly');
});

test('a machine is renamed by a writer that knows its newest version', async () => {
  expect(await rename('{"displayName":"A"}', 1)).toMatchObject({ result: 'success', version: 2 });
  // The second writer still expects 1 while the first has made it 2. The refusal carries the
  // current version and text, enough to try again with 2.
  expect(await rename('{"displayName":"B"}', 1)).toEqual({
    result: 'version-mismatch',
    version: 2,
    metadata: '{"displayName":"A"}',
  });
});

test('a socket needs a good token, and takes a newer one of the same account in place', async () => {
  await expect(running.connect('made up')).rejects.toThrow('Invalid authentication token');
  const { accessToken } = await running.signIn();
  expect(await client.socket.emitWithAck('auth:update', { token: accessToken })).toEqual({ ok: true });
  const other = await running.request('POST', '/v1/auth/register', {
    email: 'b@example.org',
    password: 'long enough',
  });
  const { accessToken: foreign } = other.body as { accessToken: string };
  // This token is valid but belongs to another account, so it can't take over the socket.
  expect(await client.socket.emitWithAck('auth:update', { token: foreign })).toMatchObject({ ok: false });
});

test('a live stream reaches the clients that watch it, and those that never reported what they watch', async () => {
  const streamed = async (sessionIds: unknown) => {
    const { socket, pushed } = await running.connect();
    // Null skips the report altogether, whereas an empty list is truthy and is sent: that client
    // has reported that it watches nothing.
    const answer = sessionIds && (await socket.emitWithAck('session-interest', { sessionIds }));
    return { socket, pushed, answer };
  };
  const [silent, watching, elsewhere] = [
    await streamed(null),
    await streamed([SESSION_ID]),
    await streamed([]),
  ];
  expect([watching.answer, elsewhere.answer]).toEqual([{ ok: true }, { ok: true }]);

  running.push.session('message-appended', { sid: SESSION_ID, message: 'piece', transient: true });
  // Without `transient` this goes to every client of the account. It also marks the end: once it
  // has arrived, an earlier piece would have arrived too, so the count is final.
  running.push.session('message-appended', { sid: SESSION_ID, message: 'row' });
  const receivedCount = async ({ pushed }: TestClient) => {
    await vi.waitFor(() => expect(pushed.at(-1)?.[1]).toMatchObject({ message: 'row' }));
    return pushed.filter(([event]) => event === 'message-appended').length;
  };
  // The piece and the row for the first two clients, the row alone for the one that watches
  // nothing.
  expect([
    await receivedCount(silent),
    await receivedCount(watching),
    await receivedCount(elsewhere),
  ]).toEqual([2, 2, 1]);
});

test('a client is warned before its token ends, and its socket ends with the token', async () => {
  // With about 400 ms left, the warning comes a quarter of that before the end, at about 300 ms,
  // so the socket is still connected when it arrives.
  const short = await startTestPlatform({ tokens: { accessMs: 400 } });
  const { socket, pushed } = await short.connect();
  await vi.waitFor(() =>
    expect(pushed.map(([event]) => event)).toEqual(['server:capabilities', 'token:near-expiry']),
  );
  expect(socket.connected).toBe(true);
  await vi.waitFor(() => expect(socket.connected).toBe(false));
  // `afterEach` ends only the shared platform.
  await short.end();
});

test("accounts, tokens, sockets and a machine's name outlive a restart", async () => {
  await rename('{"displayName":"A"}', 1);
  const { accessToken } = await running.signIn();
  // Listens before the restart, so that a quick reconnect isn't missed.
  const back = new Promise((resolve) => client.socket.io.once('reconnect', resolve));
  await running.platform.restart();
  await back;
  const machines = await running.request('GET', '/v1/machines', undefined, accessToken);
  expect(machines.body).toMatchObject([{ id: MACHINE_ID, active: true, metadataVersion: 2 }]);
});
