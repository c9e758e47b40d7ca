/*
 * Runs the account functions against a stubbed global `fetch`; nothing between them and the
 * network is mocked here, so token handling, retries and parsing take part. A test puts the
 * server's reply in `answer` before it calls, and `fetched` serves that reply to each request and
 * records what was sent. Credentials must be stored before each test, since a request without a
 * token would fail before it reached `fetch`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { credentialsOf } from '@/auth/credentials.fixture';
import { TokenStorage } from '@/auth/tokenStorage';
import { setServerUrl } from '../server/serverConfig';
import {
  canUnbindLoginMethod,
  connectService,
  deleteAccount,
  disconnectAppleAccount,
  disconnectGitHub,
  disconnectService,
  disconnectWechat,
  getWechatOAuthParams,
  setAccountPassword,
} from './apiServices';

let answer: { status?: number; body: unknown };
/**
 * Builds a new response per call, because a body can be read only once and a retry has to get the
 * same answer. A string goes out as it is, which lets a test answer with something that is not
 * JSON.
 */
const fetched = vi.fn(async (_url: string, _request?: RequestInit) =>
  typeof answer.body === 'string'
    ? new Response(answer.body, { status: answer.status })
    : Response.json(answer.body, { status: answer.status }),
);

beforeEach(async () => {
  setServerUrl('https://one.example');
  fetched.mockClear();
  vi.stubGlobal('fetch', fetched);
  vi.useFakeTimers();
  await TokenStorage.setCredentials(credentialsOf('ada'));
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('the last way to sign in stays', () => {
  const none = { hasPassword: false, wechat: false, apple: false };
  expect(canUnbindLoginMethod({ ...none, wechat: true }, 'wechat')).toBe(false);
  expect(canUnbindLoginMethod({ ...none, wechat: true, apple: true }, 'wechat')).toBe(true);
  expect(canUnbindLoginMethod({ ...none, wechat: true, hasPassword: true }, 'wechat')).toBe(true);
});

// An address that is missing from the answer becomes null. A refusal without an `error` text falls
// back to the status: 400 with a plain text gives `http_400`.
test.each([
  [{ body: { email: 'a@b.c' } }, { ok: true, email: 'a@b.c', pendingEmail: null }],
  [{ body: { pendingEmail: 'a@b.c' } }, { ok: true, email: null, pendingEmail: 'a@b.c' }],
  [
    { status: 400, body: { error: 'weak_password' } },
    { ok: false, error: 'weak_password' },
  ],
  [
    { status: 400, body: 'Bad request' },
    { ok: false, error: 'http_400' },
  ],
])('a password is answered with %j', async (given, expected) => {
  answer = given;
  expect(await setAccountPassword({ password: ' secret ' })).toEqual(expected);
  expect(fetched.mock.calls[0]?.[1]?.body).toBe('{"password":" secret "}');
});

const GONE = { status: 404, body: {} };
const UNCONFIRMED = { body: { success: false } };

// The 404 of GitHub is listed in `refusals`, so it leaves the retry loop as a result: one try.
// WeChat lists none, so its 404 is thrown inside the loop and tried four times. A 500 on a POST
// leaves open whether the change was made, so it ends at once.
test.each([
  [disconnectGitHub, GONE, 'GitHub account not connected', 1],
  [disconnectGitHub, { status: 404, body: { error: 'Never was' } }, 'Never was', 1],
  [() => disconnectService('openai'), UNCONFIRMED, 'Failed to disconnect openai account', 1],
  [disconnectWechat, GONE, 'Failed to disconnect WeChat: 404', 4],
  [() => connectService('gemini', {}), { status: 500, body: '' }, 'No answer came', 1],
  [getWechatOAuthParams, { status: 400, body: {} }, 'WeChat OAuth not configured', 1],
  [disconnectAppleAccount, { status: 400, body: '' }, 'Apple unbinding failed (HTTP 400)', 1],
  [deleteAccount, { status: 400, body: '' }, 'Failed to delete account: 400', 1],
])(
  '%o: a refusal has an error text of its own, and a change that the server may have made is not repeated',
  async (ask, given, words, tries) => {
    answer = given;
    // The expectation is attached before the timers run; otherwise the rejection would come while
    // nothing handles it yet.
    const refused = expect(ask()).rejects.toThrow(words);
    await vi.runAllTimersAsync();
    await refused;
    expect(fetched).toHaveBeenCalledTimes(tries);
  },
);

test("a vendor's token travels as a text", async () => {
  answer = { body: { success: true } };
  await connectService('openai', { key: 'k' });
  const [url, request] = fetched.mock.calls[0] ?? [];
  expect(url).toBe('https://one.example/v1/connect/openai/register');
  // The token is encoded twice: the object becomes a text, and that text is a value in the JSON
  // body.
  expect(request?.body).toBe('{"token":"{\\"key\\":\\"k\\"}"}');
});
