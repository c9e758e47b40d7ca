import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AuthExpiredError } from '@/auth/refreshExchange';
import { isUnansweredChange } from '@/utils/rpcError';
import { noteAccountChange } from '../server/captureAccount';
import { performServerRequest } from './serverRequest';

const auth = vi.hoisted(() => ({
  ensureFreshAccess: vi.fn(),
  forceRefresh: vi.fn(),
  stored: null as { accessToken: string; machineId?: string } | null,
}));
const host = vi.hoisted(() => ({ answer: null as ((args: unknown) => unknown) | null }));

vi.mock('@/auth/tokenRefresh', () => auth);
vi.mock('@/auth/tokenStorage', () => ({ TokenStorage: { peekCredentials: () => auth.stored } }));
vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => host.answer !== null,
  invokeDesktopHost: async (command: string, { args }: { args?: unknown } = {}) =>
    command === 'norvo_cloud_http_request' ? host.answer?.(args) : null,
}));

const socket = { updateToken: vi.fn(), markAuthExpired: vi.fn(), disconnect: vi.fn() };
const send = vi.fn<typeof fetch>();
const request = (options = {}) => performServerRequest(socket, 'https://server.test', '/v1/x', options);
const sentHeaders = () => send.mock.calls.map(([, init]) => Object.fromEntries(new Headers(init?.headers)));

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', send);
  for (const mock of Object.values(socket)) mock.mockReset();
  send.mockReset().mockImplementation(async () => new Response('{}'));
  auth.ensureFreshAccess.mockReset().mockResolvedValue('first');
  auth.forceRefresh.mockReset().mockResolvedValue({ accessToken: 'second' });
  auth.stored = { accessToken: 'stored' };
  host.answer = null;
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a request carries the token and this machine, and the socket goes on with the same token', async () => {
  auth.stored = { accessToken: 'stored', machineId: 'here' };
  await request({ headers: { authorization: 'mine', accept: 'a' }, method: 'POST' });
  expect(send.mock.calls[0]?.[0]).toBe('https://server.test/v1/x');
  expect(sentHeaders()).toEqual([
    { accept: 'a', authorization: 'Bearer first', 'x-norvo-machine-id': 'here' },
  ]);
  expect(socket.updateToken.mock.calls).toEqual([['first']]);
});

test.each([
  ['is renewed once', { accessToken: 'second' }, ['first', 'second']],
  ['stands when the token comes back as it was', { accessToken: 'first' }, ['first']],
  ['stands when the renewal fails', new Error('offline'), ['first']],
])('a refused token %s', async (_case, renewal, tokens) => {
  send.mockImplementation(async () => new Response('{}', { status: 401 }));
  if (renewal instanceof Error) auth.forceRefresh.mockRejectedValue(renewal);
  else auth.forceRefresh.mockResolvedValue(renewal);
  expect((await request()).status).toBe(401);
  expect(sentHeaders()).toEqual(tokens.map((token) => ({ authorization: `Bearer ${token}` })));
  expect(socket.updateToken.mock.calls).toEqual(tokens.map((token) => [token]));
});

test.each([
  ['looked after', auth.ensureFreshAccess, []],
  ['renewed', auth.forceRefresh, ['first']],
])(
  "neither the request nor the socket gets the next account's token while its own is %s",
  async (_case, wait, tokens) => {
    send.mockImplementation(async () => new Response('{}', { status: 401 }));
    const answer = await wait();
    wait.mockImplementation(async () => {
      noteAccountChange();
      return answer;
    });
    await expect(request()).rejects.toThrow('The account or the server has changed');
    expect(sentHeaders()).toEqual(tokens.map((token) => ({ authorization: `Bearer ${token}` })));
    expect(socket.updateToken.mock.calls).toEqual(tokens.map((token) => [token]));
  },
);

test('an ended sign-in fails the request and closes the socket for good', async () => {
  const ended = new AuthExpiredError('refresh_token_revoked');
  send.mockImplementation(async () => new Response('{}', { status: 401 }));
  auth.forceRefresh.mockRejectedValue(ended);
  await expect(request()).rejects.toBe(ended);
  auth.ensureFreshAccess.mockRejectedValue(ended);
  await expect(request()).rejects.toBe(ended);
  expect(socket.markAuthExpired.mock.calls).toEqual([['request-401'], ['ensureFreshAccess']]);
});

test('the stored token serves when it can not be looked after, and without any the socket closes', async () => {
  auth.ensureFreshAccess.mockRejectedValue(new Error('no server'));
  await request();
  expect(sentHeaders()).toEqual([{ authorization: 'Bearer stored' }]);
  auth.stored = null;
  await expect(request()).rejects.toThrow('No authentication credentials');
  expect(socket.disconnect).toHaveBeenCalledOnce();
});

test('one deadline covers every wait and the body', async () => {
  const body = (await request()).text();
  await expect(body).resolves.toBe('{}');
  expect(vi.getTimerCount()).toBe(0);

  const response = await request();
  vi.advanceTimersByTime(15_000);
  await expect(response.text()).rejects.toThrow('Request timed out after 15000ms');

  auth.ensureFreshAccess.mockReturnValue(new Promise(() => {}));
  const waiting = expect(request({ timeoutMs: 50 })).rejects.toThrow('Request timed out after 50ms');
  await vi.advanceTimersByTimeAsync(50);
  await waiting;
  await expect(request({ signal: AbortSignal.abort(new Error('left')) })).rejects.toThrow('left');
});

test('the desktop host makes the request where it can, and the app itself where it can not', async () => {
  const onHostRequest = vi.fn();
  host.answer = (args) => {
    onHostRequest(args);
    return { status: 204, headers: { etag: 'a' }, body: '' };
  };
  const response = await request({ method: 'PUT', body: 'text' });
  expect([response.status, response.headers.get('etag')]).toEqual([204, 'a']);
  expect(onHostRequest).toHaveBeenCalledWith({
    endpoint: 'https://server.test',
    path: '/v1/x',
    method: 'PUT',
    headers: { authorization: 'Bearer first' },
    body: 'text',
  });
  expect(send).not.toHaveBeenCalled();

  await request({ method: 'PUT', body: new Blob(['bytes']) });
  expect(onHostRequest).toHaveBeenCalledOnce();
  host.answer = () => Promise.reject(new Error('no proxy'));
  await request();
  expect(send).toHaveBeenCalledTimes(2);
});

test.each([
  ['the host has failed at', 'connection reset', {}, true],
  ['the host got no answer to', 'norvo_cloud_http_request did not answer: unknown error', {}, true],
  ['an older host does not know', 'command norvo_cloud_http_request not found', {}, false],
  ['may be repeated, after the host has failed at', 'connection reset', { repeatable: true }, false],
])('a change that %s is sent again only if that does no harm', async (_case, failure, options, isLost) => {
  host.answer = () => Promise.reject(failure);
  const sent = request({ method: 'DELETE', ...options }).then(() => false, isUnansweredChange);
  expect(await sent).toBe(isLost);
  expect(send).toHaveBeenCalledTimes(isLost ? 0 : 1);
});

test('a server that fails at a change may have made it', async () => {
  send.mockImplementation(async () => new Response('Bad gateway', { status: 502 }));
  expect((await request()).status).toBe(502);
  expect(isUnansweredChange(await request({ method: 'DELETE' }).catch((error) => error))).toBe(true);
  expect(send).toHaveBeenCalledTimes(2);
});
