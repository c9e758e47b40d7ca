import { afterEach, expect, test, vi } from 'vitest';
import { setServerUrl } from '@/sync/server/serverConfig';
import { registerWithPassword } from './emailSignIn';

afterEach(() => {
  vi.unstubAllGlobals();
});

const lost = () => Promise.reject(new TypeError('Failed to fetch'));
const failed = async () => new Response('Bad gateway', { status: 502 });
const taken = async () => Response.json({ error: 'Taken' }, { status: 409 });

test.each([
  ['whose answer is lost', lost, true, 'token'],
  ['at which the server failed', failed, true, 'token'],
  ['that was not made', failed, false, 'HTTP 502'],
  ['for a taken address', taken, true, 'Taken'],
])('a registration %s leads into the account if that is there', async (_, register, exists, outcome) => {
  setServerUrl('https://one.example');
  const login = async () =>
    exists ? Response.json({ accessToken: 'token' }) : Response.json({ error: 'Wrong' }, { status: 401 });
  vi.stubGlobal('fetch', (url: string) => {
    // The password must not reach a server that was chosen meanwhile.
    setServerUrl('https://two.example');
    if (url === 'https://one.example/v1/auth/register') return register();
    return url === 'https://one.example/v1/auth/login' ? login() : lost();
  });
  const registered = registerWithPassword('ada@one.example', 'secret').then(
    ({ accessToken }) => accessToken,
    (error: Error) => error.message,
  );
  expect(await registered).toContain(outcome);
});
