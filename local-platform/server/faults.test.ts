import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { MACHINE_ID, startTestPlatform, type TestClient, type TestPlatform } from './testPlatform';

let running: TestPlatform;
let token: string;
let client: TestClient;

beforeAll(async () => {
  running = await startTestPlatform();
});
beforeEach(async () => {
  token = (await running.signIn()).accessToken;
  client = await running.connect(token);
});
afterEach(() => {
  running.platform.faults.clear();
  client.socket.disconnect();
});
afterAll(() => running.end());

const get = (path: string) => running.request('GET', path, undefined, token);
const call = () => client.socket.emitWithAck('rpc-call', { method: `${MACHINE_ID}:echo` });

test('a stalled socket stays open and silent both ways, and nothing is lost when the fault ends', async () => {
  const { faults } = running.platform;
  await faults.cause({ stall: true });
  running.push.session('session-alive', { sid: 'stalled' });
  const late = vi.fn();
  const answered = call().then(late);
  const joined = running.connect(token);
  // After a complete HTTP request, a socket that isn't stalled would have received its answer.
  expect((await get('/v1/machines')).status).toBe(200);
  expect(client.socket.connected).toBe(true);
  expect(late).not.toHaveBeenCalled();
  expect(client.pushed).not.toContainEqual(['session-alive', { sid: 'stalled' }]);

  await faults.cause({ stall: false });
  await Promise.all([answered, joined]);
  expect(client.pushed).toContainEqual(['session-alive', { sid: 'stalled' }]);
});

test('pushed events come late, twice and in the wrong order', async () => {
  await running.platform.faults.cause({ pushes: { delayMs: 20, repeat: true, reverse: true } });
  const payload = { sid: 'a' };
  running.push.session('session-alive', payload);
  payload.sid = 'changed after it was sent';
  running.push.session('session-alive', { sid: 'b' });
  const order = () => client.pushed.map(([, value]) => (value as { sid?: string }).sid);
  await vi.waitFor(() => expect(order().slice(-4)).toEqual(['b', 'b', 'a', 'a']));
});

test('requests and operations get the answers that were planned for them, then the real ones', async () => {
  const { faults } = running.platform;
  await faults.cause({ answer: { to: '/v1/machines', status: 503, times: 2 } });
  await faults.cause({ answer: { to: '/v1/machines', body: '<html>' } });
  const answers = [await get('/v1/machines'), await get('/v1/machines'), await get('/v1/machines')];
  expect(answers.map(({ status, body }) => [status, body])).toEqual([
    [503, ''],
    [503, ''],
    [200, '<html>'],
  ]);
  expect((await get('/v1/machines')).body).toHaveLength(1);

  await faults.cause({ answer: { to: 'echo', error: 'Disk full' } });
  expect(await call()).toEqual({ ok: false, error: 'Disk full' });
  expect(await call()).toMatchObject({ ok: true });
});

const IPC = '/desktop/commands/norvo_host_ipc';
const callOnDesktop = async () => {
  const body = { window: 'w', call: 1, args: { method: 'echo' } };
  const answer = await running.request('POST', IPC + new URL(running.platform.desktopUrl).search, body, null);
  return answer.status === 200 ? answer.body : answer.status;
};

test.each([
  ['the machine', { to: 'echo', error: 'Gone' }, call, { ok: false, error: 'Gone' }],
  ['the daemon of the desktop', { to: 'echo', error: 'Gone' }, callOnDesktop, { error: 'Gone' }],
  ['the desktop host', { to: 'norvo_host_ipc', error: 'Gone' }, callOnDesktop, { error: 'Gone' }],
  ['a route', { to: IPC, status: 502 }, callOnDesktop, 502],
  [
    'a route, with its connection,',
    { to: IPC },
    () => callOnDesktop().catch(String),
    'TypeError: fetch failed',
  ],
  [
    'a late machine',
    { to: 'echo', delayMs: 1 },
    call,
    { ok: true, result: { scope: MACHINE_ID, params: {} } },
  ],
])('the answer of %s is lost or late, and what was asked for runs once', async (_, answer, ask, heard) => {
  await running.platform.faults.cause({ answer: { ...answer, ran: true } });
  running.ran.length = 0;
  expect(await ask()).toEqual(heard);
  expect(running.ran).toEqual(['echo']);
});

test('tokens are refused the requested number of times, and expired ones are always refused', async () => {
  const { faults } = running.platform;
  await faults.cause({ refuseTokens: 1 });
  expect([(await get('/v1/machines')).status, (await get('/v1/machines')).status]).toEqual([401, 200]);
  await faults.cause({ expireTokens: true });
  expect((await get('/v1/machines')).status).toBe(401);
  token = (await running.signIn()).accessToken;
  expect((await get('/v1/machines')).status).toBe(200);
});

test('a machine that is off is listed as such, refuses calls and sends no events', async () => {
  const { faults } = running.platform;
  await faults.cause({ machineOffline: true });
  running.push.session('session-alive', { sid: 'off' });
  expect(await call()).toMatchObject({
    ok: false,
    code: 'machine-offline',
    lastActiveAt: expect.any(Number),
  });
  expect((await get('/v1/machines')).body).toMatchObject([{ active: false }]);
  await faults.cause({ machineOffline: false });
  expect(await call()).toMatchObject({ ok: true });
  const seen = client.pushed.slice(-2).map(([, payload]) => payload);
  expect(seen).toMatchObject([
    { type: 'machine-activity', active: false },
    { type: 'machine-activity', active: true },
  ]);
});

test('a dropped client comes back by itself, unless the server sent it away', async () => {
  const { faults } = running.platform;
  const back = new Promise<void>((resolve) => client.socket.once('connect', resolve));
  await faults.cause({ drop: 'network' });
  await back;
  const reason = new Promise((resolve) => client.socket.once('disconnect', resolve));
  await faults.cause({ drop: 'server' });
  expect(await reason).toBe('io server disconnect');
});

test('a page of another port can neither cause nor end faults', async () => {
  const { url, faults } = running.platform;
  await faults.cause({ machineOffline: true });
  for (const method of ['POST', 'DELETE']) {
    const request = {
      method,
      headers: { Origin: 'http://localhost:3000' },
      body: '{"machineOffline":false}',
    };
    expect((await fetch(`${url}/faults`, request)).status).toBe(403);
  }
  expect(faults.standing.machineOfflineSince).not.toBeNull();
});

test('a planned answer never goes out as a page or a script', async () => {
  await running.platform.faults.cause({ answer: { to: '/x', body: '<script>alert(origin)</script>' } });
  const { headers } = await fetch(`${running.platform.url}/x`);
  expect(Object.fromEntries(headers)).toMatchObject({
    'content-type': 'text/plain; charset=utf-8',
    'x-content-type-options': 'nosniff',
    'content-security-policy': 'sandbox',
  });
});

test('faults can also be caused over HTTP, including a restart', async () => {
  const faults = (method: string, body?: unknown) => running.request(method, '/faults', body, null);
  expect((await faults('POST', { machineOfline: true })).status).toBe(400);
  expect((await faults('POST', { refuseTokens: 3 })).body).toMatchObject({ refuseTokens: 3 });
  expect((await faults('DELETE')).body).toMatchObject({ refuseTokens: 0 });
  const { machine } = running.platform;
  expect((await faults('POST', { restart: true })).status).toBe(200);
  await vi.waitFor(() => expect(running.platform.machine).not.toBe(machine));
});
