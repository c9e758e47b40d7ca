/*
 * Plays the browser, the app links and the server around the browser sign-in, so that each test
 * decides how and when an attempt ends. An attempt opens an address, waits for a return by the
 * browser's result or by a link, checks it and exchanges its code for tokens. The remaining tests
 * cover a change of server on the way, the forms an answer may take and the addresses of the
 * server's pages.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { SignInBrowserOutcome } from '@/platform/signInBrowser';
import { setServerUrl } from '@/sync/server/serverConfig';
import {
  buildLandingForgotPasswordUrl,
  buildLandingRegisterUrl,
  exchangeOAuthCodeForToken,
  loginWithBrowserOAuth,
} from './authBrowser';
import { serverBoundSignIn } from './serverBoundSignIn';

const SERVER = 'https://one.test';

const device = vi.hoisted(() => ({
  opened: [] as URL[],
  // A placeholder until a browser opens; each opening replaces it with the resolver of its own
  // promise, so it ends the latest browser.
  close: (_outcome: SignInBrowserOutcome) => {},
  links: new Set<(url: string) => void>(),
}));
vi.mock('@/platform/signInBrowser', () => ({
  openSignInBrowser: (url: string) => {
    device.opened.push(new URL(url));
    return new Promise((resolve) => {
      device.close = resolve;
    });
  },
  listenAppLinks: (listener: (url: string) => void) => {
    device.links.add(listener);
    return () => device.links.delete(listener);
  },
}));

const send = vi.fn<typeof fetch>();
/**
 * Puts the state of the latest opened address in place of `STATE`. A query without that word
 * passes unchanged, which is how the forged and missing states get through.
 */
const link = (query: string) =>
  `norvo://auth/callback${query.replace('STATE', device.opened.at(-1)?.searchParams.get('state') ?? '')}`;
const deliver = (url: string) => {
  for (const listener of device.links) listener(url);
};

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', send);
  send.mockReset().mockImplementation(async () => Response.json({ accessToken: 'access' }));
  device.opened = [];
  setServerUrl(SERVER);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  // However an attempt ended, it must have removed its listener, or it could still react to a link
  // meant for a later one.
  expect(device.links.size).toBe(0);
});

describe('on a phone', () => {
  test('the code of the return is exchanged for tokens, and every attempt has a state of its own', async () => {
    const google = loginWithBrowserOAuth({ provider: 'google' });
    // No await comes before this, so the sign-in has to open the browser synchronously; otherwise
    // `close` and the state would not be its own yet. The slash before the query shows that both
    // forms of the callback path are accepted.
    device.close({ type: 'success', url: link('/?code=abc&state=STATE') });
    const { machineId } = await google;
    const [url, request] = send.mock.calls[0] ?? [];
    expect(url).toBe(`${SERVER}/v1/oauth/token`);
    expect(request?.body).toBe(
      `{"code":"abc","client_id":"norvo-desktop","redirect_uri":"norvo://auth/callback","grant_type":"authorization_code","machineId":"${machineId}"}`,
    );

    const plain = loginWithBrowserOAuth();
    device.close({ type: 'success', url: link('?code=abc&state=STATE') });
    await plain;
    const query = 'client_id=norvo-desktop&redirect_uri=norvo%3A%2F%2Fauth%2Fcallback&state=';
    const [first = '', second] = device.opened.map(({ searchParams }) => searchParams.get('state') ?? '');
    expect(device.opened.map(String)).toEqual([
      `${SERVER}/v1/oauth/provider/start?${query}${first}&provider=google`,
      `${SERVER}/oauth/authorize?${query}${second}`,
    ]);
    expect(first).toMatch(/^[\w-]{43}$/);
    expect(second).not.toBe(first);
  });

  // An error outweighs a code even if the state matches. A wrong state is told apart from an
  // absent one, which counts as no code, as does another path with a valid query.
  test.each([
    ['?code=abc&state=STATE&error=access_denied', 'denied'],
    ['?code=abc&state=forged', 'securityFailed'],
    ['?code=abc', 'noCode'],
    ['/elsewhere?code=abc&state=STATE', 'noCode'],
  ])('a return with %s fails with %s and sends nothing', async (query, key) => {
    const attempt = loginWithBrowserOAuth();
    device.close({ type: 'success', url: link(query) });
    await expect(attempt).rejects.toMatchObject({ key });
    expect(send).not.toHaveBeenCalled();
  });

  test.each([
    ['dismiss', 'loginCancelled'],
    ['locked', 'loginBusy'],
    ['other', 'noReturn'],
  ] as const)('a browser that ends with "%s" fails with %s once the grace is over', async (type, key) => {
    const failed = vi.fn();
    loginWithBrowserOAuth().catch(failed);
    device.close({ type });
    // A link that isn't the callback doesn't end the wait, though it has a code. The grace is 2000
    // ms: nothing at 1999, the failure at 2000.
    deliver('norvo://share?code=abc');
    await vi.advanceTimersByTimeAsync(1999);
    expect(failed).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(failed).toHaveBeenCalledWith(expect.objectContaining({ key }));
  });

  test.each(['before', 'after'])(
    'a link that comes %s the browser is dismissed counts at once',
    async (when) => {
      const attempt = loginWithBrowserOAuth();
      if (when === 'before') deliver(link('?code=late&state=STATE'));
      device.close({ type: 'dismiss' });
      // The clock stops at 1000 ms, inside the grace, so the attempt can't be settled by its end.
      // In the `before` case the second delivery is a duplicate and does no harm.
      await vi.advanceTimersByTimeAsync(1000);
      deliver(link('?code=late&state=STATE'));
      await expect(attempt).resolves.toMatchObject({ accessToken: 'access' });
    },
  );
});

describe('when another server is chosen', () => {
  test('while the browser is open, the code goes to neither', async () => {
    const login = vi.fn();
    const attempt = serverBoundSignIn(loginWithBrowserOAuth, login);
    setServerUrl('https://two.test');
    device.close({ type: 'success', url: link('?code=abc&state=STATE') });
    expect(await attempt).toBe(false);
    expect(send).not.toHaveBeenCalled();
    expect(login).not.toHaveBeenCalled();
  });

  test.each([200, 500])('during the exchange, its answer %i is dropped silently', async (status) => {
    // The server changes while the request is under way. Even the 500 then gives `false` instead
    // of an error, which would concern a server the user has left.
    send.mockImplementation(async () => {
      setServerUrl('https://two.test');
      return Response.json({ accessToken: 'of the first server' }, { status });
    });
    const login = vi.fn();
    expect(await serverBoundSignIn(() => exchangeOAuthCodeForToken('abc'), login)).toBe(false);
    expect(login).not.toHaveBeenCalled();
  });
});

describe('the answer of the exchange', () => {
  const defaults = { refreshToken: '', expiresIn: 3600, refreshExpiresIn: 5_184_000, userId: '' };

  // The first spelling that is present decides, even if unusable: `expiresIn: 0` hides
  // `expires_in: 60` and gives the default 3600. Null counts as absent, so `access_token` is read;
  // `user_id` isn't read at all.
  test.each([
    [{ access_token: 'a', expires_in: ' 7200 ' }, { expiresIn: 7200 }],
    [{ token: 'a', expiresIn: 0, expires_in: 60, refreshExpiresIn: 'abc', user_id: 'u' }, {}],
    [
      { accessToken: null, access_token: 'a', refresh_token: 'r', userId: 'u' },
      { refreshToken: 'r', userId: 'u' },
    ],
  ])('%j gives tokens', async (answer, read) => {
    send.mockResolvedValue(Response.json(answer));
    expect(await exchangeOAuthCodeForToken('abc')).toMatchObject({ accessToken: 'a', ...defaults, ...read });
  });

  // Unlike null, an empty `accessToken` is not passed over for `access_token`. A body that isn't
  // JSON leaves the status as the message.
  test.each([
    [200, '{"accessToken":"","access_token":"a"}', 'The server returned no access token. Try again.'],
    [400, '{"error":"The code is used up"}', 'The code is used up'],
    [502, '<html>', 'Completing the sign-in failed (HTTP 502)'],
  ])('%i %s fails with "%s"', async (status, body, message) => {
    send.mockResolvedValue(new Response(body, { status }));
    await expect(exchangeOAuthCodeForToken('abc')).rejects.toThrow(message);
  });
});

test("the server's pages get the address that was typed, where one was", () => {
  // Full-width characters are folded to plain ones and the blank is cut off. The plus must become
  // `%2B`, since a bare one in a query is commonly read as a space.
  expect(buildLandingForgotPasswordUrl(' ａ+b@c。de')).toBe(`${SERVER}/reset-password?email=a%2Bb%40c.de`);
  expect(buildLandingForgotPasswordUrl('  ')).toBe(`${SERVER}/reset-password`);
  expect(buildLandingRegisterUrl()).toBe(`${SERVER}/register`);
});
