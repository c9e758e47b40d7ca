// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { useQrLogin } from '@/components/signIn/useQrLogin';
import { classifyNetworkFailure } from '@/net/networkDiagnostic';
import { setServerUrl } from '@/sync/server/serverConfig';
import { drawHook } from '@/utils/drawHook.fixture';
import { createQrLoginRequest, parseQrLoginPoll, QR_LOGIN_LIFETIME_MS } from './qrLogin';
import { serverByHand } from './serverByHand.fixture';

/**
 * Hoisted code runs before the imports, so the server's address is set before any imported module
 * can read it, and `login` exists when the mock's factory needs it.
 */
const login = vi.hoisted(() => {
  vi.stubEnv('NORVO_PELLU_SERVER_URL', 'https://one.example');
  return vi.fn(async () => {});
});
vi.mock('@/auth/AuthContext', () => ({ useAuth: () => ({ login }) }));

beforeEach(() => {
  login.mockReset();
  // The chosen server outlives a test, and the last test chooses another one.
  setServerUrl(null);
});

const AUTHORIZED = { state: 'authorized', accessToken: 'a' };

/**
 * Draws the hook and answers its first request, the registration. A test therefore begins with a
 * shown code and one entry in `requests`.
 */
async function showCode() {
  const server = serverByHand();
  const { results, unmount } = drawHook(useQrLogin);
  onTestFinished(unmount);
  await server.answer({ state: 'requested' });
  return { ...server, unmount, shown: () => results.at(-1) };
}

test('the code carries the key and not the secret', () => {
  // The key is drawn first, the secret second. 32 bytes are 256 bits: 42 characters of six bits,
  // and four bits left over. Zero bits give 43 times "A". Set bits give 42 times "_", and the last
  // four, filled up to 111100, are 60, which is "8".
  const draws = [new Uint8Array(32), new Uint8Array(32).fill(255)];
  expect(createQrLoginRequest(() => draws.shift() ?? new Uint8Array())).toEqual({
    publicKey: `${'A'.repeat(43)}=`,
    pollSecret: `${'_'.repeat(42)}8`,
    qrData: `pellu://terminal?${'A'.repeat(43)}`,
  });
});

// Only status 200 can authorize, even if the body of a 201 says so. An expiry sent as the string
// "7200" is ignored rather than converted, which leaves the default of 3600.
test.each([
  [201, AUTHORIZED, { state: 'error', message: 'HTTP 201' }],
  [403, { error: 'no' }, { state: 'error', message: 'no' }],
  [200, null, { state: 'requested' }],
  [200, { state: 'expired' }, { state: 'expired' }],
  [200, { state: 'authorized' }, { state: 'error', message: 'no accessToken in authorized answer' }],
  [200, { ...AUTHORIZED, expiresIn: '7200' }, { session: { expiresIn: 3600, refreshToken: '' } }],
])('status %i with %o is read as %o', (status, answer, result) => {
  expect(parseQrLoginPoll(status, answer)).toMatchObject(result);
});

test('neither a failed poll nor a failed sign-in ends the attempt', async () => {
  const { pass, answer, fail, requests, shown } = await showCode();
  await pass(2000);
  await fail();
  expect(shown()?.state).toBe('waiting');

  // Only the first sign-in fails. The next poll gets the tokens again and succeeds.
  login.mockRejectedValueOnce(new Error('Disk full'));
  for (const _ of ['fails', 'succeeds']) {
    await pass(2000);
    await answer(AUTHORIZED);
  }
  await pass(60_000);
  // The registration, the failed poll and two authorized answers make four. The minute that has
  // passed since would have had room for 30 more polls.
  expect(requests).toHaveLength(4);
  expect(shown()?.state).toBe('signing-in');
  expect(login).toHaveBeenLastCalledWith(expect.objectContaining({ accessToken: 'a' }), {
    machineId: requests[0]?.body.machineId,
  });
});

test('a server that stays silent lets the code expire, and a new code is another', async () => {
  const { pass, press, answer, fail, shown } = await showCode();
  const first = shown()?.qrData;
  // 560 seconds in all, 20 more than a code lives. The poll sent meanwhile is never answered, so
  // the expiry can't depend on an answer.
  await pass(QR_LOGIN_LIFETIME_MS + 20_000);
  expect(shown()).toMatchObject({ state: 'expired', qrData: first });

  await press(() => shown()?.restart());
  await answer({ error: 'Too many codes' }, 429);
  expect(shown()).toMatchObject({ state: 'error', error: 'Too many codes' });
  // The code is new although the server refused to register it.
  expect(shown()?.qrData).not.toBe(first);

  await press(() => shown()?.restart());
  await fail();
  // The panel explains a lost connection only if it gets the failure's own words.
  expect(classifyNetworkFailure(shown()?.error)).toBe('server-network');
});

test('another server gets a request of its own, and the tokens of the one before are dropped', async () => {
  const { pass, press, answer, requests, unmount } = await showCode();
  // Sends a poll to the first server and leaves it unanswered.
  await pass(2000);
  await press(() => setServerUrl('https://two.example'));
  await answer({ state: 'requested' });
  // The fixture answers the latest pending request first. The new server's registration has just
  // been answered, so these tokens go to the older poll of the first server.
  await answer(AUTHORIZED);
  expect(login).not.toHaveBeenCalled();

  unmount();
  // Neither server is polled once the hook is gone.
  await pass(60_000);
  expect(requests.map(({ url }) => new URL(url).host)).toEqual(['one.example', 'one.example', 'two.example']);
  expect(requests[2]?.body.pollSecret).not.toBe(requests[0]?.body.pollSecret);
});
