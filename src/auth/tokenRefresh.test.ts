/*
 * Runs the renewal of access tokens against a stubbed server and a faked clock. Each startApp call
 * loads the modules again, so it has its own renewal state and listeners and can stand for a
 * separate window; windows share a sign-in only through a page storage that is stubbed before they
 * load. The stubbed fetch records each request body, picks its answer, then waits for the gate,
 * which lets a test change the account, the server or another window while a request is under way.
 * Tests then compare the returned token, the stored record and the number of requests.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { credentialsOf, hostAnswerOf, pageStorage } from './credentials.fixture';

/**
 * An Error makes fetch reject, as when the network is down. Anything else becomes a response, with
 * status 200 and an empty text where the fields are left out.
 */
type Answer = { status?: number; body?: unknown } | Error;

/**
 * Hoisted because the mock factory below is moved above the imports and needs it. While renew is
 * null the app takes itself to be outside a host, so renewals go through fetch.
 */
const host = vi.hoisted(() => ({ renew: null as (() => Promise<unknown>) | null }));

vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => host.renew !== null,
  invokeDesktopHost: async (name: string) =>
    name === 'norvo_auth_force_refresh_now' ? host.renew?.() : null,
}));

// Loaded afresh, its stores use the storage that the window has by then.
vi.unmock('@/platform/keyValueStore');

/**
 * Equal to the default threshold below which a token is renewed, so tests can sit exactly on that
 * limit.
 */
const MINUTE_MS = 60_000;
/**
 * The lifetimes are in seconds: 3600 has to be stored as an expiry 3,600,000 ms from now.
 */
const renewedTokens = { accessToken: 'new', refreshToken: 'next', expiresIn: 3600, refreshExpiresIn: 86_400 };

let requests: { refreshToken: string; machineId?: string }[] = [];
/** The server's answers, one after the other; the last one is repeated. */
let answers: Answer[] = [];
/** Every request waits for this promise. */
let gate: Promise<void> | null = null;

async function startApp() {
  // Without the reset, the running renewal, the pauses after a failure or a forced renewal, and
  // the listeners would carry over from an earlier load. The imports below must come after it to
  // get the new modules.
  vi.resetModules();
  const server = await import('@/sync/server/serverConfig');
  server.setServerUrl('https://one.example');
  const storage = await import('./tokenStorage');
  const refresh = await import('./tokenRefresh');
  const expired = vi.fn();
  // Subscribed ahead of the spy, so the tests that count expiry calls also prove that a throwing
  // listener doesn't keep later ones from being told.
  refresh.onAuthExpired(() => {
    throw new Error('a failing listener');
  });
  refresh.onAuthExpired(expired);
  // The remaining time counts from the faked clock. The changes are spread last and so win over
  // the computed expiry.
  const signIn = (userId: string, remainingMs: number, changes = {}) =>
    storage.TokenStorage.setCredentials(
      credentialsOf(userId, { accessExpiresAt: Date.now() + remainingMs, ...changes }),
    );
  return { ...storage, ...refresh, ...server, expired, signIn };
}

beforeEach(() => {
  vi.useFakeTimers({ now: 1_700_000_000_000 });
  host.renew = null;
  requests = [];
  answers = [{ body: renewedTokens }];
  gate = null;
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    requests.push(JSON.parse(body));
    // The answer is chosen before the gate is awaited, so answers go out in the order of the
    // requests even if they are held up together.
    const answer = (answers.length > 1 ? answers.shift() : answers[0]) ?? {};
    await gate;
    if (answer instanceof Error) throw answer;
    const text = answer.body === undefined ? '' : JSON.stringify(answer.body);
    return new Response(text, { status: answer.status ?? 200 });
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// The threshold is exclusive: 60,001 ms left is more than 60,000 and returns the stored token; one
// millisecond later 60,000 is not more, and the renewal starts.
test('renews at exactly a minute left, keeps the account, and leaves the owner as it was', async () => {
  const { ensureFreshAccess, getAuthOwnerGeneration, TokenStorage, signIn } = await startApp();
  await signIn('ada', MINUTE_MS + 1);
  const owner = getAuthOwnerGeneration();
  expect(await ensureFreshAccess()).toBe('access-ada');
  vi.advanceTimersByTime(1);
  expect(await ensureFreshAccess()).toBe('new');
  expect(requests).toEqual([{ refreshToken: 'refresh-ada', machineId: 'installation' }]);
  expect(TokenStorage.peekCredentials()).toMatchObject({
    userId: 'ada',
    refreshToken: 'next',
    machineId: 'installation',
    accessExpiresAt: Date.now() + 3_600_000,
  });
  // A renewal checks that the owner is still the same before it uses its result, so storing its
  // own new tokens must not count as a change of owner.
  expect(getAuthOwnerGeneration()).toBe(owner);
});

test('callers of both kinds share one renewal', async () => {
  const { ensureFreshAccess, forceRefresh, signIn } = await startApp();
  await signIn('ada', 0);
  // All 103 calls start before any has loaded the credentials. The first to finish loading starts
  // the renewal; the others find it running and wait for its result, which also satisfies the
  // forced ones because it brought new tokens.
  const unforced = Array.from({ length: 100 }, () => ensureFreshAccess());
  const forced = Array.from({ length: 3 }, () =>
    forceRefresh().then((credentials) => credentials?.accessToken),
  );
  expect(new Set(await Promise.all([...unforced, ...forced]))).toEqual(new Set(['new']));
  expect(requests).toHaveLength(1);
});

test('a failing server is left alone for 30 seconds, except by a caller whose token was refused', async () => {
  const { ensureFreshAccess, forceRefresh, signIn } = await startApp();
  await signIn('ada', 0);
  answers = [{ status: 503 }];
  const counts: number[] = [];
  // The steps run at 0, 10, 20 and 30 seconds. The second falls into the pause after the first
  // failure, the forced third ignores the pause and fails again, and the fourth falls into the
  // pause that restarted at 20.
  for (const step of [ensureFreshAccess, ensureFreshAccess, forceRefresh, ensureFreshAccess]) {
    await step();
    counts.push(requests.length);
    vi.advanceTimersByTime(10_000);
  }
  // This makes it 50 seconds, 30 after the latest failure. The pause covers less than 30 seconds,
  // so a third request goes out.
  vi.advanceTimersByTime(10_000);
  expect(await ensureFreshAccess()).toBe('access-ada');
  expect([...counts, requests.length]).toEqual([1, 1, 2, 2, 3]);
});

test('a forced renewal answers further refusals for 10 seconds', async () => {
  const { forceRefresh, signIn } = await startApp();
  await signIn('ada', MINUTE_MS);
  await forceRefresh();
  // After 9,999 ms the stored token still counts as the answer to a refusal. At 10,000 ms the
  // pause is over and the next forced call asks the server again.
  vi.advanceTimersByTime(9_999);
  expect((await forceRefresh())?.accessToken).toBe('new');
  expect(requests).toHaveLength(1);
  vi.advanceTimersByTime(1);
  await forceRefresh();
  expect(requests).toHaveLength(2);
});

test('a refused token is not settled by an unforced renewal that failed', async () => {
  const { ensureFreshAccess, forceRefresh, signIn } = await startApp();
  await signIn('ada', 0);
  answers = [new Error('offline'), { body: renewedTokens }];
  // The unforced call starts the renewal and the forced one joins it. When it fails, the first
  // settles for the stored token, while the forced one goes round its loop again and starts its
  // own renewal, which takes the second answer.
  const [unforced, forced] = await Promise.all([ensureFreshAccess(), forceRefresh()]);
  expect([unforced, forced?.accessToken]).toEqual(['access-ada', 'new']);
});

const mismatch = { status: 401, body: { error: 'refresh_token_mismatch' } };

// The columns are the server's answers, the reason with which the sign-in ends or null if it is
// kept, and the number of requests. A mismatch costs two, because it is tried once more before it
// counts.
test.each<[string, Answer[], string | null, number]>([
  [
    'a revoked token',
    [{ status: 401, body: { error: 'refresh_token_revoked' } }],
    'refresh_token_revoked',
    1,
  ],
  ['a refusal without a body', [{ status: 401 }], 'refresh_token_invalid', 1],
  ['a refusal for another reason', [{ status: 401, body: { error: 'maintenance' } }], null, 1],
  ['an answer without a refresh token', [{ body: { accessToken: 'new' } }], null, 1],
  ['a mismatch that stays one', [mismatch], 'refresh_token_mismatch', 2],
  ['a mismatch, then a server in trouble', [mismatch, { status: 503 }], null, 2],
])('%s ends the sign-in only when it can never succeed', async (_name, given, reason, count) => {
  const { forceRefresh, TokenStorage, expired, signIn } = await startApp();
  await signIn('ada', 0);
  answers = given;
  // An ended sign-in rejects and a kept one resolves, so the error is turned into a value and both
  // can be checked below.
  const outcome = await forceRefresh().catch((error) => error);
  expect(requests).toHaveLength(count);
  if (reason) {
    expect(outcome).toMatchObject({ name: 'AuthExpiredError', message: `Auth expired: ${reason}`, reason });
    expect(expired).toHaveBeenCalledExactlyOnceWith(reason);
    expect(await TokenStorage.getCredentials()).toBeNull();
  } else {
    expect(outcome).toMatchObject({ accessToken: 'access-ada' });
    expect(expired).not.toHaveBeenCalled();
  }
});

test('tokens bound to another installation are renewed without naming one', async () => {
  const { forceRefresh, signIn } = await startApp();
  await signIn('ada', 0);
  answers = [mismatch, { body: renewedTokens }];
  expect((await forceRefresh())?.accessToken).toBe('new');
  // The first request names the installation and is refused as a mismatch; the second leaves the
  // name out and succeeds.
  expect(requests.map(({ machineId }) => machineId)).toEqual(['installation', undefined]);
});

test.each<[string, Answer, string | null]>([
  ['renews it', { body: renewedTokens }, 'new'],
  ['is out of reach', new Error('offline'), 'access-ada'],
  ['refuses it', { status: 401 }, null],
])(
  'a sign-in that is past its end by this device is up to the server, which %s',
  async (_name, answer, token) => {
    const { ensureFreshAccess, expired, signIn, TokenStorage } = await startApp();
    // By this clock the refresh token ended a day ago. The request must go out all the same, since
    // a device clock may be wrong and only the server can end a sign-in.
    await signIn('ada', 0, { refreshExpiresAt: Date.now() - 86_400_000 });
    answers = [answer];
    // A refusal rejects both callers, hence allSettled. They share one renewal, so the listener is
    // told once, not twice.
    await Promise.allSettled([ensureFreshAccess(), ensureFreshAccess()]);
    expect(requests).toHaveLength(1);
    expect(TokenStorage.peekCredentials()?.accessToken ?? null).toBe(token);
    expect(expired).toHaveBeenCalledTimes(token ? 0 : 1);
  },
);

test.each<[string, Answer]>([
  ['new tokens', { body: renewedTokens }],
  ['a terminal refusal', { status: 401 }],
])(
  '%s for an account that has left touch neither its successor nor another server',
  async (_name, answer) => {
    const { ensureFreshAccess, TokenStorage, setServerUrl, expired, signIn } = await startApp();
    answers = [answer];
    const change = {
      account: () => signIn('bob', 2 * MINUTE_MS),
      server: async () => setServerUrl('https://two.example'),
    };
    // The change of server comes last because it leaves the app on the second address, where ada's
    // first sign-in would be out of sight.
    for (const [kind, successor] of [
      ['account', 'access-bob'],
      ['server', null],
    ] as const) {
      await signIn('ada', 0);
      requests = [];
      let open = () => {};
      gate = new Promise((resolve) => (open = resolve));
      const late = ensureFreshAccess();
      // Waits until the request has left with ada's token. If the change came earlier, no late
      // answer for a former owner would arise.
      await vi.waitFor(() => expect(requests).not.toHaveLength(0));
      await change[kind]();
      open();
      expect(await late).toBe(successor);
      expect(TokenStorage.peekCredentials()?.accessToken ?? null).toBe(successor);
    }
    expect(expired).not.toHaveBeenCalled();
  },
);

test('a second window of the browser takes the tokens that the first one renewed', async () => {
  vi.stubGlobal('window', { localStorage: pageStorage() });
  const first = await startApp();
  await first.signIn('ada', 0);
  const second = await startApp();
  // Makes sure that the second window has read the old record before the first renews it. Its own
  // call then finds newer tokens in the shared storage, with more than a minute left, and takes
  // them without a request.
  expect(second.TokenStorage.peekCredentials()?.refreshToken).toBe('refresh-ada');
  await first.ensureFreshAccess();
  expect(await second.ensureFreshAccess()).toBe('new');
  expect(requests).toHaveLength(1);
});

type App = Awaited<ReturnType<typeof startApp>>;

// A change made before is found when the renewal first looks at the shared record; one made during
// it is found after the answer has arrived, which is then dropped.
describe.each(['before', 'during'])("%s this window's renewal", (moment) => {
  const signOut = (other: App) => other.TokenStorage.removeCredentials();
  const signInBob = (other: App) => other.signIn('bob', 5 * MINUTE_MS);
  const signInAgain = (other: App) =>
    other.signIn('ada', 5 * MINUTE_MS, { accessToken: 'again', refreshToken: 'again' });

  // The last two columns are the token that this window's call resolves to and the one that a
  // newly loaded app finds in the storage.
  test.each<[string, (other: App) => Promise<unknown>, Answer, string | null, string | undefined]>([
    ['signs out', signOut, { body: renewedTokens }, null, undefined],
    ['signs another user in', signInBob, { body: renewedTokens }, null, 'access-bob'],
    ['signs another user in, and the old token is refused', signInBob, { status: 401 }, null, 'access-bob'],
    ['signs the user in again, and the old token is refused', signInAgain, { status: 401 }, 'again', 'again'],
  ])('another window %s', async (_name, act, answer, usedToken, storedToken) => {
    vi.stubGlobal('window', { localStorage: pageStorage() });
    const here = await startApp();
    const reloadApp = vi.fn(async () => {});
    // Must stand between the two startApp calls: the import then yields the module that belongs to
    // this window, so only its reloads are counted.
    (await import('./authPorts')).installAuthPorts({ reloadApp });
    await here.signIn('ada', 0);
    const other = await startApp();
    answers = [answer];
    let open = () => {};
    gate = new Promise((resolve) => (open = resolve));

    if (moment === 'before') await act(other);
    const renewing = here.ensureFreshAccess();
    if (moment === 'during') {
      await vi.waitFor(() => expect(requests).toHaveLength(1));
      await act(other);
    }
    open();
    expect(await renewing).toBe(usedToken);
    expect((await startApp()).TokenStorage.peekCredentials()?.accessToken).toBe(storedToken);
    // Only a window left without a usable token reloads. After a new sign-in of the same user it
    // simply goes on with that one.
    expect(reloadApp).toHaveBeenCalledTimes(usedToken ? 0 : 1);
  });
});

test("the end of the sign-in that a window remembers leaves another window's newer one alone", async () => {
  vi.stubGlobal('window', { localStorage: pageStorage() });
  const here = await startApp();
  await here.signIn('ada', 0, { refreshExpiresAt: Date.now() });
  await (await startApp()).signIn('ada', 5 * MINUTE_MS, { accessToken: 'again', refreshToken: 'again' });
  // The stubbed server would have answered with 'new', so 'again' shows that the stored sign-in
  // was taken without an exchange.
  expect(await here.ensureFreshAccess()).toBe('again');
});

// The last column is the resulting access token or, where the host's error means that nothing can
// be renewed any more, the reason for the end. Other failures keep the stored tokens.
test.each<[string, () => Promise<unknown>, string]>([
  ['renews', async () => hostAnswerOf(credentialsOf('ada', { accessToken: 'new' })), 'new'],
  ['is down', () => Promise.reject('connection refused'), 'access-ada'],
  ['answers without tokens', async () => ({}), 'access-ada'],
  ['has no sign-in any more', () => Promise.reject('refresh terminal: revoked'), 'refresh_token_invalid'],
  [
    'lost its record',
    () => Promise.reject(new Error('Auth store snapshot missing user id after refresh')),
    'refresh_token_invalid',
  ],
])('where a host holds the refresh token and %s', async (_name, renew, result) => {
  host.renew = renew;
  const { forceRefresh, signIn } = await startApp();
  await signIn('ada', 0);
  const outcome = await forceRefresh().catch((error) => error);
  expect(outcome.reason ?? outcome.accessToken).toBe(result);
  // With a host, the renewal goes through it alone, even when it fails: there is no fallback to a
  // direct request.
  expect(requests).toEqual([]);
});
