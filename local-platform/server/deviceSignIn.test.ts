import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestPlatform, type TestPlatform } from './testPlatform';

let running: TestPlatform;

beforeAll(async () => {
  running = await startTestPlatform();
});
afterAll(() => running.end());

/** Signs in as the platform's own account, unless a token is given. Null sends none. */
const post = async (path: string, body?: unknown, token?: string | null) =>
  (await running.request('POST', `/v1/auth/${path}`, body, token)).body as Record<string, string>;
const poll = (publicKey: string, pollSecret = 'secret') =>
  post('account/request', { publicKey, pollSecret }, null);

test('only a signed-in device approves a request, and only its secret fetches the tokens', async () => {
  await poll('computer');
  await post('account/response', { publicKey: 'computer' }, null);
  expect(await poll('computer')).toEqual({ state: 'requested' });

  await post('account/response', { publicKey: 'computer' });
  expect(await poll('computer', 'guessed')).toEqual({ error: 'wrong_poll_secret' });
  expect(await poll('computer')).toMatchObject({
    state: 'authorized',
    userId: (await running.signIn()).userId,
  });
});

test('a hand-off code is claimed once and decided by its own account, and a rejection is final', async () => {
  const { code } = await post('handoff/create');
  const claim = (publicKey: string) =>
    post('handoff/claim', { code, publicKey, deviceName: publicKey }, null);
  await Promise.all([poll('first'), poll('second')]);
  await claim('first');
  expect(await claim('second')).toEqual({ error: 'already_claimed' });

  const stranger = await post('register', { email: 'eve@example.org', password: 'long enough' }, null);
  expect(await post('handoff/approve', { code, approve: true }, stranger.accessToken)).toEqual({
    error: 'not_found',
  });
  await post('handoff/approve', { code, approve: false });
  expect(await post('handoff/approve', { code, approve: true })).toEqual({ error: 'expired' });
  expect(await poll('first')).toEqual({ state: 'expired' });
});
