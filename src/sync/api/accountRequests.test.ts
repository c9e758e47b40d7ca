/** What the clients of the account's data send to a server, and what they do without one. */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { credentialsOf } from '@/auth/credentials.fixture';
import { TokenStorage } from '@/auth/tokenStorage';
import { noteAccountChange } from '../server/captureAccount';
import { fetchFeed } from './apiFeed';
import { kvBulkGet, kvGet, kvList, kvMutate, kvSet } from './apiKv';
import { registerPushToken, reportLiveCallState } from './apiPush';
import { NotAuthenticatedError } from './authedFetch';

const server = vi.hoisted(() => ({ url: 'https://one.example' }));
vi.mock('../server/serverConfig', async (original) => ({
  ...(await original<typeof import('../server/serverConfig')>()),
  getServerUrl: () => server.url,
  isServerAvailable: () => server.url !== '',
  requireServerUrl: () => server.url || expect.fail('Server unavailable'),
}));

let answer: unknown;
const fetched = vi.fn(async (_url: string) => Response.json(answer));
const requestedPaths = () => fetched.mock.calls.map(([url]) => url.slice(server.url.length));

beforeEach(async () => {
  server.url = 'https://one.example';
  fetched.mockClear();
  vi.stubGlobal('fetch', fetched);
  vi.useFakeTimers();
  await TokenStorage.setCredentials(credentialsOf('ada'));
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

const mutations = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ key: `k${index}`, value: '', version: index - 1 }));

test('addresses contain only the given options', async () => {
  answer = { items: [], hasMore: false };
  await kvList();
  await kvList({ prefix: '', limit: 0 });
  await fetchFeed({ limit: 0, before: '' });
  await fetchFeed({ limit: 100, after: '0-7' });
  answer = { key: 'a', value: '', version: 0 };
  await kvGet('uiplug/v1/mine/manifest');
  expect(requestedPaths()).toEqual([
    '/v1/kv',
    '/v1/kv?limit=0',
    '/v1/feed',
    '/v1/feed?limit=100&after=0-7',
    '/v1/kv/uiplug%2Fv1%2Fmine%2Fmanifest',
  ]);
});

test('a batch has at most 100 keys', async () => {
  answer = { success: true, results: [] };
  await kvMutate(mutations(100));
  await kvMutate([]);
  await expect(kvMutate(mutations(101))).rejects.toThrow('Cannot mutate more than 100 keys at once');
  const keys = mutations(101).map(({ key }) => key);
  await expect(kvBulkGet(keys)).rejects.toThrow('Cannot bulk get more than 100 keys at once');
  expect(fetched).toHaveBeenCalledOnce();
});

test('without a server reads are empty, writes seem accepted, and nothing is sent', async () => {
  server.url = '';
  expect([await kvGet('a'), await kvList(), await kvBulkGet(['a'])]).toEqual([
    null,
    { items: [] },
    { values: [] },
  ]);
  expect([await kvSet('a', ''), await kvSet('a', '', 4)]).toEqual([0, 5]);
  expect(await kvMutate(mutations(101))).toMatchObject({ success: true });
  expect(await fetchFeed()).toEqual({ items: [], hasMore: false });
  await reportLiveCallState('call', 'missed');
  await expect(registerPushToken('token')).rejects.toThrow('Server unavailable');
  expect(fetched).not.toHaveBeenCalled();
});

test('a write that failed is not tried again as the next account', async () => {
  fetched.mockRejectedValueOnce(new Error('offline'));
  const failure = expect(kvSet('todo.1', 'private')).rejects.toThrow(NotAuthenticatedError);
  await vi.advanceTimersByTimeAsync(1);
  noteAccountChange();
  await TokenStorage.setCredentials(credentialsOf('grace'));
  await vi.runAllTimersAsync();
  await failure;
  expect(fetched).toHaveBeenCalledOnce();
});

test.each([
  [
    'a feed with an unknown kind of notice',
    {
      items: [{ id: 'a', body: { kind: 'new' }, cursor: '0-1', createdAt: 1, repeatKey: null }],
      hasMore: false,
    },
    () => fetchFeed(),
    'Invalid feed response format',
  ],
  [
    'a device that the server did not take',
    { success: false },
    () => registerPushToken('token'),
    'Failed to register push token',
  ],
])('%s is a failure', async (_, answered, ask, message) => {
  answer = answered;
  const failure = expect(ask()).rejects.toThrow(message);
  await vi.runAllTimersAsync();
  await failure;
});
