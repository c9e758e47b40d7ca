/*
 * Runs the sign-in to a subscription against a machine whose answers come from a table, and
 * compares the calls that reach it with the expected sequence. A sign-in first makes the plugin
 * ready, then starts OAuth, opens the vendor's page, exchanges the address it leads to, and
 * connects the subscription. The tests vary the state of the plugin, the answer of a single step
 * and the source of the plugin list. Spy and query cache are shared, so both are cleared after
 * each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { HostPluginSchema } from './hostPlugin';
import { fetchHostPluginPackageIndex, fetchPluginCatalog } from './pluginCatalogue';
import { invalidateHostPluginQueryCache } from './queryCache';
import {
  isLoopbackCallbackUrl,
  signInWithDeclaredSubscription,
  signInWithSubscriptionOAuth,
} from './subscriptionOAuth';

// The catalogue is empty unless a test fills it, and refreshing hands the plugins back unchanged.
// That way the plugin list depends only on the machine's answers and on what a test sets here.
vi.mock('./pluginCatalogue', () => ({
  fetchPluginCatalog: vi.fn(async () => []),
  fetchHostPluginPackageIndex: vi.fn(),
  refreshHostPluginPackageIndexes: async (plugins: unknown) => plugins,
}));
const machine = vi.spyOn(apiSocket, 'machineRPC');
// Recorded calls must not leak into the next test, which compares the whole list. A plugin list
// that is still cached would also keep an expected "list-host-plugins" call from being made.
afterEach(() => {
  machine.mockReset();
  invalidateHostPluginQueryCache();
});

const PAGE = 'https://vendor.example/authorize';
const CALLBACK = 'http://localhost:1455/auth/callback?code=c&state=s';
const ARCHIVE = { platform: 'all', archiveUrl: 'https://vendor.example/codex' };
const RELEASE = { version: '2', platforms: [ARCHIVE] };

const plugin = (fields: object) => HostPluginSchema.parse({ id: 'codex', installed: true, ...fields });
const openPage = vi.fn(async () => CALLBACK);

/** Answers by operation, or by a plugin's method. Returns the function that lists the calls. */
function answers(changed: Record<string, object> = {}): () => string[] {
  // The spaces around the address are deliberate: openPage is later expected to get it trimmed. An
  // entry in `changed` replaces the whole answer of that name, not single fields of it.
  const table: Record<string, object> = {
    'oauth.start': { success: true, data: { authorizeUrl: ` ${PAGE} ` } },
    'oauth.exchange': { success: true, data: {} },
    'connect-subscription': { success: true, connected: true },
    'list-host-plugins': { success: true, plugins: [plugin({})] },
    'set-host-plugin-enabled': { success: true },
    'install-host-plugin-from-artifacts': { success: true },
    ...changed,
  };
  // Both OAuth steps reach the machine as the operation "plugin-rpc", so they can be told apart
  // only by the method in their params.
  const nameOf = (operation: string, params: unknown) =>
    operation === 'plugin-rpc' && params && typeof params === 'object' && 'method' in params
      ? String(params.method)
      : operation;
  machine.mockImplementation(async (_, operation, params) => table[nameOf(operation, params)]);
  return () => machine.mock.calls.map(([, operation, params]) => nameOf(operation, params));
}

const SIGN_IN = ['oauth.start', 'oauth.exchange', 'connect-subscription'];

// The third column lists the calls that come before the sign-in itself. A plugin that is neither
// installed nor known with releases is looked up again; the machine's list then has it installed
// and enabled, so nothing is installed or switched on.
test.each([
  ['ready', plugin({}), []],
  ['switched off', plugin({ enabled: false }), ['set-host-plugin-enabled']],
  [
    'not installed',
    plugin({ installed: false, enabled: false, package: { releases: [RELEASE] } }),
    ['install-host-plugin-from-artifacts', 'set-host-plugin-enabled'],
  ],
  ['not installed, and without its releases', plugin({ installed: false }), ['list-host-plugins']],
])(
  'with a plugin that is %s, the page of the vendor opens and its answer is exchanged',
  async (_, known, before) => {
    const calls = answers();
    vi.mocked(fetchHostPluginPackageIndex).mockResolvedValue({ latestVersion: '2', releases: [RELEASE] });
    const options = { openPage, existingPlugins: [known] };
    expect(await signInWithSubscriptionOAuth('m', 'codex', 'codex', options)).toMatchObject({
      connected: true,
    });
    expect(calls()).toEqual([...before, ...SIGN_IN]);
    expect(openPage).toHaveBeenLastCalledWith(PAGE);
    expect(machine).toHaveBeenCalledWith('m', 'plugin-rpc', {
      pluginId: 'codex',
      method: 'oauth.exchange',
      params: { callbackUrl: CALLBACK },
    });
  },
);

const NO_ADDRESS = 'Plugin codex oauth.start did not return a valid authorizeUrl';

// Null stands for a sign-in that succeeds, as with the other spelling `authorizationUrl`. An
// address of spaces is empty once trimmed, and a "javascript:" address isn't one on the web, so
// both end with the same message.
test.each([
  [{ 'oauth.start': { success: true, data: { authorizeUrl: ' ' } } }, NO_ADDRESS],
  [{ 'oauth.start': { success: true, data: { authorizeUrl: 'javascript:alert(1)' } } }, NO_ADDRESS],
  [{ 'oauth.start': { success: true, data: { authorizationUrl: PAGE } } }, null],
  [{ 'oauth.exchange': { success: true } }, 'Plugin RPC codex/oauth.exchange returned empty data'],
  [{ 'connect-subscription': { connected: false, error: 'no plan' } }, 'no plan'],
])('with %j the sign-in ends with %s', async (changed, failure) => {
  answers(changed);
  // Plugin and vendor are left out here, so both fall back to "codex", the name that the expected
  // messages contain.
  const signIn = signInWithSubscriptionOAuth('m', undefined, undefined, {
    openPage,
    existingPlugins: [plugin({})],
  });
  // Success becomes null and a rejection its message, so that one table can hold both outcomes.
  expect(
    await signIn.then(
      () => null,
      ({ message }) => message,
    ),
  ).toBe(failure);
});

test('closing the page ends the sign-in before anything is exchanged', async () => {
  const calls = answers();
  // The rejection comes from openPage, after "oauth.start" has been answered. It has to pass
  // through unchanged, and neither the exchange nor the connecting may follow.
  const close = async () => Promise.reject(new Error('Sign in cancelled'));
  const signIn = signInWithSubscriptionOAuth('m', 'codex', 'codex', {
    openPage: close,
    existingPlugins: [plugin({})],
  });
  await expect(signIn).rejects.toThrow('Sign in cancelled');
  expect(calls()).toEqual(['oauth.start']);
});

// At first neither the machine nor the catalogue declares a subscription, so nothing is started.
// Then the catalogue does. The machine's list is asked for only once in both rounds, because the
// second finds it in the query cache.
test('the first plugin that offers a sign-in is taken, also from the catalogue', async () => {
  const calls = answers();
  expect(await signInWithDeclaredSubscription('m', { openPage })).toBeUndefined();
  vi.mocked(fetchPluginCatalog).mockResolvedValue([plugin({ subscription: { vendor: 'v', oauth: {} } })]);
  expect(await signInWithDeclaredSubscription('m', { openPage })).toMatchObject({ vendor: 'v' });
  expect(calls()).toEqual(['list-host-plugins', ...SIGN_IN]);
});

test.each([
  [CALLBACK, true],
  ['http://LOCALHOST/auth/callback', true],
  ['https://127.0.0.1/auth/callback#x', true],
  ['/auth/callback?code=c', true],
  ['http://localhost/auth/callback/', false],
  ['http://127.0.0.2/auth/callback', false],
  ['https://vendor.example/auth/callback', false],
  ['http://[', false],
  [' ', false],
  [undefined, false],
])('%s leads back to this device: %s', (url, expected) => {
  expect(isLoopbackCallbackUrl(url)).toBe(expected);
});
