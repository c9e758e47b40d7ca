/*
 * Tests how `authedFetch` chooses, renews and guards the token, against a stubbed `fetch` that
 * plays both the server's data and its renewal endpoint. `accepted` decides which tokens get a
 * 200, `renewal` answers a refresh, and `sent` logs both kinds of request in order, so a test can
 * compare the whole exchange. Each test calls `startApp` first, because its modules must be the
 * ones that the code under test uses.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { credentialsOf } from '@/auth/credentials.fixture';

const SERVER = 'https://one.example';

/** The tokens that the server accepts, and its answer to a renewal. */
let accepted: Set<string>;
let renewal: () => Promise<Response>;
let sent: string[];

/**
 * The modules are loaded anew for each test, so no account, server or running renewal held in them
 * leaks into the next one. Error classes must come from this result as well: a class imported at
 * the top would be another one, and `toThrow` would not match it.
 */
async function startApp() {
  vi.resetModules();
  const { setServerUrl } = await import('../server/serverConfig');
  setServerUrl(SERVER);
  const { TokenStorage } = await import('@/auth/tokenStorage');
  return { ...(await import('./authedFetch')), TokenStorage, setServerUrl };
}

beforeEach(() => {
  // The token `access-ada` is not accepted, so a request with it is refused until a renewal brings
  // `new`.
  accepted = new Set(['new']);
  sent = [];
  renewal = async () =>
    Response.json({ accessToken: 'new', refreshToken: 'next', expiresIn: 3600, refreshExpiresIn: 86_400 });
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    if (url.endsWith('/v1/auth/refresh')) {
      sent.push('renewal');
      return renewal();
    }
    const authorization = new Headers(init.headers).get('Authorization') ?? '';
    sent.push(authorization);
    return Response.json({}, { status: accepted.has(authorization.replace('Bearer ', '')) ? 200 : 401 });
  });
});

afterEach(() => {
  vi.unstubAllGlobals();
});

test('a hundred requests that find the token stale share one renewal', async () => {
  const { authedJson, TokenStorage } = await startApp();
  // The token expires at this very moment, so it is renewed before anything is sent with it.
  await TokenStorage.setCredentials(credentialsOf('ada', { accessExpiresAt: Date.now() }));
  const answers = await Promise.all(Array.from({ length: 100 }, () => authedJson(`${SERVER}/data`)));
  expect(new Set(answers.map(({ response }) => response.status))).toEqual(new Set([200]));
  expect(sent.filter((request) => request === 'renewal')).toHaveLength(1);
  // One renewal and a hundred requests: none was sent first with the stale token and refused.
  expect(sent).toHaveLength(101);
});

test('without credentials nothing is sent', async () => {
  const { authedFetch, NotAuthenticatedError } = await startApp();
  // A blank override doesn't count as a token, so the stored one is looked for, and there is none.
  await expect(authedFetch(`${SERVER}/data`, { tokenOverride: '  ' })).rejects.toThrow(NotAuthenticatedError);
  expect(sent).toEqual([]);
});

const refused = (code: string) => async () => Response.json({ error: code }, { status: 401 });

// The third column is the status of the response, or the name of the error if the call fails; the
// last one is the complete log of requests. With an empty `accepts` even the renewed token is
// refused, and that second 401 is returned without another renewal.
test.each<
  [string, { accepts?: string[]; renew?: () => Promise<Response>; override?: string }, unknown, string[]]
>([
  ['sent again with the renewed token', {}, 200, ['Bearer access-ada', 'renewal', 'Bearer new']],
  ['sent again only once', { accepts: [] }, 401, ['Bearer access-ada', 'renewal', 'Bearer new']],
  [
    'left refused when the renewal fails for now',
    { renew: () => Promise.reject(new Error('offline')) },
    401,
    ['Bearer access-ada', 'renewal'],
  ],
  [
    'failed when the sign-in has ended',
    { renew: refused('refresh_token_revoked') },
    'AuthExpiredError',
    ['Bearer access-ada', 'renewal'],
  ],
  [
    'sent again with the stored token when it carried another',
    { override: 'theirs' },
    200,
    ['Bearer theirs', 'renewal', 'Bearer new'],
  ],
])('a refused request is %s', async (_name, { accepts, renew, override }, outcome, requests) => {
  const { authedFetch, TokenStorage } = await startApp();
  await TokenStorage.setCredentials(credentialsOf('ada'));
  if (accepts) accepted = new Set(accepts);
  if (renew) renewal = renew;
  // The caller's own `authorization` header is replaced whatever its case: the log shows only
  // Bearer tokens.
  const result = await authedFetch(`${SERVER}/data`, {
    tokenOverride: override,
    headers: { authorization: 'Basic theirs' },
  }).catch((error) => error);
  expect(result.status ?? result.name).toBe(outcome);
  expect(sent).toEqual(requests);
});

test.each([
  ['server', ({ setServerUrl }) => setServerUrl('https://two.example')],
  // The page still waits for its reload.
  ['account', async () => (await import('../server/captureAccount')).noteAccountChange()],
] satisfies [string, (app: Awaited<ReturnType<typeof startApp>>) => unknown][])(
  "a refused request is not sent again with another %s's token",
  async (_name, change) => {
    const app = await startApp();
    await app.TokenStorage.setCredentials(credentialsOf('ada'));
    // The switch happens while the refused request waits for its renewal. The second `send` then
    // finds that the account is no longer the one captured at the start, and throws before it
    // calls `fetch`.
    renewal = async () => {
      await change(app);
      await app.TokenStorage.setCredentials(credentialsOf('grace'));
      throw new Error('offline');
    };
    await expect(app.authedFetch(`${SERVER}/data`)).rejects.toThrow(app.NotAuthenticatedError);
    expect(sent).toEqual(['Bearer access-ada', 'renewal']);
  },
);

test("a page with one account's data sends nothing as the next one", async () => {
  const { authedFetch, NotAuthenticatedError, TokenStorage } = await startApp();
  // The records on this page belong to ada, while the stored credentials are grace's.
  (await import('../settings/recordsOwner')).claimRecords({ userId: 'ada', server: SERVER });
  await TokenStorage.setCredentials(credentialsOf('grace'));
  await expect(authedFetch(`${SERVER}/data`)).rejects.toThrow(NotAuthenticatedError);
  expect(sent).toEqual([]);
});

test('the deadline covers the wait for a token', async () => {
  const { authedFetch, TokenStorage } = await startApp();
  await TokenStorage.setCredentials(credentialsOf('ada', { accessExpiresAt: 0 }));
  // This renewal never settles, so only the deadline can end the call. The token has long expired,
  // which makes the call wait here before its first request.
  renewal = () => new Promise(() => {});
  await expect(authedFetch(`${SERVER}/data`, { timeoutMs: 5 })).rejects.toThrow(
    'Request timed out after 5ms',
  );
  expect(sent).toEqual(['renewal']);
});
