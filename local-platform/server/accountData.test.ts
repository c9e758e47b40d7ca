import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startTestPlatform, type TestPlatform } from './testPlatform';

let running: TestPlatform;
let token: string;

beforeAll(async () => {
  running = await startTestPlatform();
  token = (await running.signIn()).accessToken;
});
afterAll(() => running.end());

const get = async (path: string) => (await running.request('GET', path, undefined, token)).body;
const post = (path: string, body: unknown) => running.request('POST', path, body, token);

test('settings are accepted from a writer that knows the newest version, and sent to the other clients', async () => {
  const { pushed } = await running.connect(token);
  expect(await get('/v1/account/settings')).toEqual({ settingsVersion: 0 });
  const write = (settings: string, expectedVersion: number) =>
    post('/v1/account/settings', { settings, expectedVersion });

  expect((await write('{"a":1}', 0)).body).toEqual({ success: true });
  expect((await write('{"a":2}', 0)).body).toEqual({
    success: false,
    error: 'version-mismatch',
    currentSettings: '{"a":1}',
    currentVersion: 1,
  });
  expect(await get('/v1/account/settings')).toEqual({ settings: '{"a":1}', settingsVersion: 1 });
  await vi.waitFor(() =>
    expect(pushed).toContainEqual([
      'update',
      expect.objectContaining({
        seq: expect.any(Number),
        body: {
          t: 'update-account',
          id: running.platform.account.userId,
          settings: { value: '{"a":1}', version: 1 },
        },
      }),
    ]),
  );
});

test('a batch of texts is written completely or not at all, and a key never goes back to an older version', async () => {
  const write = (...mutations: [key: string, value: string | null, version: number][]) =>
    post('/v1/kv', { mutations: mutations.map(([key, value, version]) => ({ key, value, version })) });

  const first = await write(['note.index', 'x', -1], ['ui/a/manifest', 'm', -1]);
  expect(first.body).toMatchObject({ success: true, results: [{ version: 0 }, { version: 0 }] });
  const refused = await write(['note.1', 'new', -1], ['note.index', 'y', 4]);
  expect(refused).toEqual({
    status: 409,
    body: {
      success: false,
      errors: [{ key: 'note.index', error: 'version-mismatch', version: 0, value: 'x' }],
    },
  });
  expect(await get('/v1/kv?prefix=note.')).toEqual({
    items: [{ key: 'note.index', value: 'x', version: 0 }],
  });
  expect(await get('/v1/kv/ui%2Fa%2Fmanifest')).toMatchObject({ value: 'm' });

  await write(['note.index', null, 0]);
  expect((await running.request('GET', '/v1/kv/note.index', undefined, token)).status).toBe(404);
  expect((await write(['note.index', 'again', -1])).body).toMatchObject({ results: [{ version: 2 }] });
});

test('an account that is deleted loses its sockets, its tokens and its data', async () => {
  const { body } = await post('/v1/auth/register', { email: 'gone@example.org', password: 'long enough' });
  const { accessToken, refreshToken } = body as { accessToken: string; refreshToken: string };
  const { socket } = await running.connect(accessToken);
  expect((await running.request('DELETE', '/v1/account', undefined, accessToken)).status).toBe(200);
  await vi.waitFor(() => expect(socket.connected).toBe(false));
  expect((await running.request('GET', '/v1/account/profile', undefined, accessToken)).status).toBe(401);
  expect((await post('/v1/auth/refresh', { refreshToken })).body).toEqual({ error: 'refresh_token_revoked' });
});
