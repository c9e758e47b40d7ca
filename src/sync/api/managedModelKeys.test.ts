/*
 * Prefetches and clears keys against a mocked server and a fake desktop host, then compares the
 * secret store with what the host was handed. The module under test keeps its cache and its
 * running fetch between tests, so each test starts with a sign-out. The server's answers are
 * queued in the order in which the code will ask for them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openSecretStore } from '@/platform/secretStore';
import { setServerUrl } from '../server/serverConfig';
import { authedFetch } from './authedFetch';
import { clearManagedLlmKeys, prefetchManagedLlmKeys } from './managedModelKeys';

const host = vi.hoisted(() => ({ isThere: true, handed: [] as unknown[] }));

vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => host.isThere,
  invokeDesktopHost: async (command: string, args: unknown) => {
    // A refused hand-over logs a warning, which would otherwise mix with the key commands that the
    // tests count.
    if (command !== 'frontend_log') host.handed.push([command, args]);
    // Thrown after the command is noted, so each hand-over here fails and the prefetch must
    // succeed all the same.
    throw new Error('This host knows no such keys');
  },
}));
vi.mock('./authedFetch');

const server = vi.mocked(authedFetch);
const stored = () => openSecretStore().getString('managed_llm_keys_v1');
const storedKeys = () =>
  Object.values<{ key: string }>(JSON.parse(stored() ?? '{}').records ?? {}).map(({ key }) => key);
const serve = (records: object) => Response.json({ records });

beforeEach(async () => {
  setServerUrl('https://one.example');
  await clearManagedLlmKeys();
  host.isThere = true;
  // Emptied after the clearing above, which itself hands an empty set to the host.
  host.handed.length = 0;
  server.mockReset();
});

test('keys are kept and handed to the host, and a family without a new key keeps its old one', async () => {
  server.mockResolvedValueOnce(serve({ claude: { key: 'c1' }, gpt: { key: 'g1', provider: 'router' } }));
  await prefetchManagedLlmKeys(['claude', 'gpt']);
  // The empty key fails the schema's minimum length, so `gpt` is left out of the new records and
  // the merge keeps g1.
  server.mockResolvedValueOnce(serve({ claude: { key: 'c2', group: 'team' }, gpt: { key: '' } }));
  await prefetchManagedLlmKeys(['claude', 'gpt']);

  const { records } = JSON.parse(stored() ?? '');
  expect(records).toEqual({
    claude: {
      key: 'c2',
      hash: null,
      provider: '4sapi',
      family: 'claude',
      group: 'team',
      baseUrl: null,
      apiFormat: null,
      fetchedAtMs: expect.any(Number),
    },
    gpt: expect.objectContaining({ key: 'g1', provider: 'router' }),
  });
  expect(host.handed.at(-1)).toEqual(['norvo_managed_llm_keys_save', { args: { records } }]);
});

test('a server without batches gets one request after the other', async () => {
  server
    .mockResolvedValueOnce(new Response(null, { status: 404 }))
    .mockResolvedValueOnce(Response.json({ key: 'a' }))
    .mockResolvedValueOnce(new Response('none left', { status: 500 }))
    .mockResolvedValueOnce(Response.json({ key: 'c' }));
  await prefetchManagedLlmKeys(['a', 'b', 'c']);
  // The first call is the batch request that got the 404. The 500 for b is caught inside the loop,
  // so c is still asked for.
  expect(server.mock.calls.slice(1).map(([, request]) => request?.body)).toEqual([
    '{"family":"a"}',
    '{"family":"b"}',
    '{"family":"c"}',
  ]);
  expect(storedKeys()).toEqual(['a', 'c']);
});

test('a refusal fails the prefetch, and the next one sends a new request', async () => {
  server.mockResolvedValueOnce(new Response('too many', { status: 429 }));
  await expect(prefetchManagedLlmKeys(['a'])).rejects.toThrow(
    'issue managed LLM keys batch: HTTP 429 too many',
  );
  // The 429 is thrown before anything is stored. The ended run also frees its place, or the next
  // prefetch would just join it.
  expect(stored()).toBeUndefined();
  server.mockResolvedValueOnce(serve({ a: { key: 'a' } }));
  await prefetchManagedLlmKeys(['a']);
  expect(storedKeys()).toEqual(['a']);
});

test('keys that arrive after the sign-out are dropped, and the next user gets their own', async () => {
  const answers: ((response: Response) => void)[] = [];
  server.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  const [first, joined] = [prefetchManagedLlmKeys(['a']), prefetchManagedLlmKeys(['a'])];
  expect(answers).toHaveLength(1);
  // Forgets the running fetch before it first waits, so the next prefetch sends a second request,
  // answers[1], instead of joining the first.
  await clearManagedLlmKeys();
  const next = prefetchManagedLlmKeys(['a']);
  answers[1]?.(serve({ a: { key: 'of the next user' } }));
  await next;
  // Arrives last, when its run is no longer the current one, and so can't overwrite the next
  // user's key.
  answers[0]?.(serve({ a: { key: 'of the first user' } }));
  await Promise.all([first, joined]);
  expect(storedKeys()).toEqual(['of the next user']);
  // One for the sign-out and one for the next user's keys.
  expect(host.handed).toHaveLength(2);
});

test('a sign-out removes the keys here and at the host, where there is one', async () => {
  server.mockImplementation(async () => serve({ a: { key: 'a' } }));
  await prefetchManagedLlmKeys(['a']);
  await clearManagedLlmKeys();
  expect(stored()).toBeUndefined();
  expect(host.handed.at(-1)).toEqual(['norvo_managed_llm_keys_save', { args: { records: {}, clear: true } }]);
  host.isThere = false;
  await clearManagedLlmKeys();
  // Still the save and the first clearing: without a host, the second clearing sends it nothing.
  expect(host.handed).toHaveLength(2);
});
