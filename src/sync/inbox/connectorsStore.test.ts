// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { apiSocket } from '../apiSocket';
import {
  configureMobileCacheScope,
  encodeScopedKey,
  mobileCacheScope,
  resetMobileCacheScope,
} from '../cache/cacheScope';
import { clearConnectorsSwrCache, getConnectorsSwrDisk } from '../cache/connectorsCache';
import { HostPluginSchema } from '../hostPlugins/hostPlugin';
import { fetchPluginCatalog } from '../hostPlugins/pluginCatalogue';
import { invalidateHostPluginQueryCache } from '../hostPlugins/queryCache';
import {
  refreshConnectorsFast,
  refreshConnectorsSlowBackground,
  updateConnectorSubscriptionStatus,
} from './connectorsRefresh';
import { loadPersistedConnectorsSnapshot } from './connectorsSnapshot';
import { connectorsOf, useConnectorsStore } from './connectorsStore';
import {
  fetchConnectorInstanceGroup,
  pauseConnectorSource,
  setConnectorGroupDefaultMode,
} from './connectorsWrites';
import { useConnectorsSnapshot } from './useConnectorsSnapshot';

// Vitest moves this call above the imports, so the modules loaded there get the mock and no test
// fetches a real catalogue.
vi.mock('../hostPlugins/pluginCatalogue', () => ({ fetchPluginCatalog: vi.fn() }));
const machine = vi.spyOn(apiSocket, 'machineRPC');

const status = (state: string) => ({ success: true, data: [{ source: 'mail', state }] });
/**
 * The `subscription.vendor` makes the refresh treat the plugin as one that connects a vendor,
 * under the plugin's own id. `fields` comes last so that a case can override `installed`.
 */
const vendorPlugin = (id: string, fields: object = {}) => ({
  id,
  installed: true,
  subscription: { vendor: id },
  ...fields,
});
const connected = (vendor: string, isConnected: boolean) => ({
  vendor,
  loggedIn: isConnected,
  granted: isConnected,
  connected: isConnected,
});

/** What the machine answers by operation; a function may answer later. */
let answers: Record<string, unknown>;

// The fake clock lets tests cross the load timeout and the one-minute probe limit at once. Without
// a cache scope no snapshot would be saved or read, since its key is built from the scope.
beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(fetchPluginCatalog).mockResolvedValue([]);
  configureMobileCacheScope('https://norvo.example', 'ada');
  answers = {
    'inbox-connector-templates': { success: true, data: [{ templateId: 'email', pluginId: 'p' }] },
    'inbox-subscription-list': { success: true, data: [{ id: 'mail', templateId: 'email' }] },
    'inbox-source-status': status('receiving'),
    'inbox-source-sessions': { success: true, data: [{ source: 'mail', sessionId: 's' }] },
    'list-mcp-servers': {
      success: true,
      servers: [
        { id: 'shell', name: 'Shell', enabled: true, command: 'run --token=secret', url: 'https://u:p@x' },
      ],
    },
    'list-host-plugins': { success: true, plugins: [{ id: 'p' }] },
  };
  // The answer is looked up at the moment of the call, so a test can change it between two
  // refreshes. An operation without an answer rejects, as `subscription-status` and `inbox-rooms`
  // do until a test sets them.
  machine.mockImplementation(async (_machineId, method) => {
    const answer = answers[method];
    if (answer === undefined) throw new Error(`${method} is not there`);
    return typeof answer === 'function' ? answer() : answer;
  });
});
// Clearing the cache also runs the purge hooks, which empty the store, the probe times and the
// record of writers. These live in modules and would otherwise leak into the next test.
afterEach(() => {
  clearConnectorsSwrCache();
  resetMobileCacheScope();
  invalidateHostPluginQueryCache();
  machine.mockReset();
  vi.useRealTimers();
});

const callsOf = (method: string) => machine.mock.calls.filter((call) => call[1] === method).length;
const stateOfMail = () => connectorsOf('m')?.sourceStatuses[0]?.state;
/** The machine's next answers to this operation come when the test gives them. */
function answerLater(method: string): ((answer: unknown) => void)[] {
  // Each call adds its resolver here, so index 0 answers the first call and index 1 the second.
  // The list stays empty until the call is made, which is why tests let pending work run before
  // they answer.
  const give: ((answer: unknown) => void)[] = [];
  answers[method] = () => new Promise((resolve) => give.push(resolve));
  return give;
}
/**
 * Worked out on demand, because the scope is set in beforeEach and not yet when the module loads.
 */
const diskKey = () => encodeScopedKey([mobileCacheScope(), 'm']);

test('refreshes that run together share their calls; a forced one sends new ones', async () => {
  const first = refreshConnectorsFast('m', { skipSlowBackground: true });
  // Two refreshes of the same machine lead to one status call. The empty machine id returns before
  // it sends anything.
  await Promise.all([first, refreshConnectorsFast('m'), refreshConnectorsFast('')]);
  expect(callsOf('inbox-source-status')).toBe(1);
  await refreshConnectorsFast('m', { force: true });
  expect(callsOf('inbox-source-status')).toBe(2);
});

test.each([
  ['read in part before a newer one', { success: true, data: [] }],
  ['failed to read', { success: false, error: 'gone' }],
])('what a refresh has %s does not count beside newer data', async (_what, answer) => {
  const templates = answerLater('inbox-connector-templates');
  const older = refreshConnectorsFast('m');
  // Advancing by zero runs the pending promises, so the older refresh has its status, `receiving`,
  // before the answer changes to `paused`. It then waits for its templates alone.
  await vi.advanceTimersByTimeAsync(0);
  answers['inbox-source-status'] = status('paused');
  const newer = refreshConnectorsFast('m', { force: true });
  // The older refresh gets its answer first and the newer one second. Whatever the older leaves
  // behind, be it the old status or an error, must be gone once the newer has written.
  templates[0]?.(answer);
  await vi.advanceTimersByTimeAsync(0);
  templates[1]?.({ success: true, data: [] });
  await Promise.all([older, newer]);
  expect(stateOfMail()).toBe('paused');
  expect(connectorsOf('m')).toMatchObject({ loadingFast: false, loadError: null });
  expect(loadPersistedConnectorsSnapshot('m')?.sourceStatuses[0]?.state).toBe('paused');
});

test('what can not be read stays as it was, and an empty answer empties it', async () => {
  await refreshConnectorsFast('m');
  answers['inbox-source-sessions'] = { success: false };
  answers['list-mcp-servers'] = undefined;
  answers['list-host-plugins'] = undefined;
  // Forgetting the cached plugins forces a new read, which now fails. The slice keeps `p` because
  // a refresh doesn't replace known plugins with nothing.
  invalidateHostPluginQueryCache();
  await refreshConnectorsFast('m', { force: true });
  await vi.advanceTimersByTimeAsync(0);
  expect(connectorsOf('m')).toMatchObject({
    sourceSessions: [{ sessionId: 's' }],
    mcpServers: [{ id: 'shell' }],
    hostPlugins: [{ id: 'p' }],
    loadError: null,
  });
  // An empty list is an answer, unlike the null that stands for a failed read, so it replaces the
  // known sessions.
  answers['inbox-source-sessions'] = { success: true, data: [] };
  await refreshConnectorsFast('m', { force: true });
  expect(connectorsOf('m')?.sourceSessions).toEqual([]);

  // Templates are required: their failure rejects the whole read, so just `loadingFast` and
  // `loadError` change and the older lists stay.
  answers['inbox-connector-templates'] = { success: false, error: 'no templates' };
  await refreshConnectorsFast('m', { force: true });
  expect(connectorsOf('m')).toMatchObject({
    loaded: true,
    loadingFast: false,
    templates: [{ templateId: 'email' }],
  });
  expect(connectorsOf('m')?.loadError).toMatchObject({ message: 'no templates' });

  // These templates never arrive. The refresh ends through the load timeout, which the 45 seconds
  // below just reach.
  answerLater('inbox-connector-templates');
  const slow = refreshConnectorsFast('m', { force: true });
  await vi.advanceTimersByTimeAsync(45_000);
  await slow;
  expect(connectorsOf('m')?.loadError).toMatchObject({ message: 'load timed out after 45000ms' });
});

test('a screen shows at first what the device has kept, and none of the keys of MCP servers', async () => {
  await refreshConnectorsFast('m');
  const kept = getConnectorsSwrDisk()?.getString(diskKey()) ?? '';
  // The pattern matches parts of the server's command and of its url, neither of which may reach
  // the device's storage.
  expect(kept).not.toMatch(/secret|u:p/);
  // Clearing empties the store as well as the disk. Putting the text back leaves the state of a
  // fresh start, where the disk alone knows the connectors.
  clearConnectorsSwrCache();
  getConnectorsSwrDisk()?.set(diskKey(), kept);
  await vi.advanceTimersByTimeAsync(2_000);

  // With the status held back the refresh can't finish, so what the first draw shows must come
  // from the device.
  const late = answerLater('inbox-source-status');
  const screen = drawHook(() => useConnectorsSnapshot('m'));
  expect(screen.results[0]).toMatchObject({ loaded: true, subscriptions: [{ id: 'mail' }] });
  await act(() => vi.advanceTimersByTimeAsync(0));
  // Drawing again without a change in the store must return the same object, or whatever compares
  // snapshots by identity would see a change at every draw.
  const before = screen.now();
  screen.draw(() => useConnectorsSnapshot('m'));
  expect(screen.now()).toBe(before);
  await act(async () => {
    late[0]?.(status('paused'));
    await vi.advanceTimersByTimeAsync(0);
  });
  expect(screen.now()).toMatchObject({ loadingFast: false, sourceStatuses: [{ state: 'paused' }] });

  // No machine and an empty id must share one empty snapshot, for the same reason.
  const nowhere = drawHook(() => useConnectorsSnapshot(null));
  nowhere.draw(() => useConnectorsSnapshot(''));
  expect(nowhere.results[1]).toBe(nowhere.results[0]);
  screen.unmount();
});

/**
 * The four lists a snapshot can't do without. Servers, plugins and vendor statuses are left out
 * here, and the first case shows that it can still be read.
 */
const LISTS = { templates: [], subscriptions: [], sourceStatuses: [], sourceSessions: [] };
// Here `savedAt` is an offset from now, since the table is built before the fake clock starts.
// Fourteen days is 1,209,600,000 ms: exactly that age still passes, and one millisecond more does
// not.
test.each([
  ['with the lists alone', { savedAt: 0, ...LISTS }, true],
  ['of two weeks ago', { savedAt: -14 * 86_400_000, ...LISTS }, true],
  ['older than that', { savedAt: -14 * 86_400_000 - 1, ...LISTS }, false],
  ['without a list', { savedAt: 0, ...LISTS, templates: null }, false],
  ['that is no record', 7, false],
])('a snapshot %s is read or deleted', (_name, value, isRead) => {
  const snapshot = typeof value === 'object' ? { ...value, savedAt: Date.now() + value.savedAt } : value;
  getConnectorsSwrDisk()?.set(diskKey(), JSON.stringify(snapshot));
  expect(!!loadPersistedConnectorsSnapshot('m')).toBe(isRead);
  // Loading is what deletes a useless snapshot, so this check has to follow the one above.
  expect(!!getConnectorsSwrDisk()?.getString(diskKey())).toBe(isRead);
});

test('after a sign-out no answer that comes late is written', async () => {
  const [templates, groups] = [answerLater('inbox-connector-templates'), answerLater('inbox-rooms')];
  const running = [refreshConnectorsFast('m'), fetchConnectorInstanceGroup('m', 'mail')];
  await vi.advanceTimersByTimeAsync(0);
  // Clearing the cache stands for the sign-out. It ends the runs begun so far, so the answers
  // given below find no run that may write.
  clearConnectorsSwrCache();
  templates[0]?.({ success: true, data: [] });
  groups[0]?.({ success: true, data: { fullGroupSupported: true } });
  expect(await Promise.all(running)).toEqual([undefined, null]);
  // Undefined, not an empty slice: even a harmless update such as resetting `loadingFast` would
  // have created the machine again.
  expect(connectorsOf('m')).toBeUndefined();
  expect(getConnectorsSwrDisk()?.getAllKeys()).toEqual([]);
});

// The count goes 2, 2, 4, 6. The first refresh asks for `a` and `b`, the second is within the
// minute, the forced one asks both again, and after 60,000 ms the answers are no longer fresh.
// Plugin `c` is stored as not connected without a request.
test('subscriptions are requested once a minute at most, and only of plugins that are installed', async () => {
  const plugins = [
    vendorPlugin('a'),
    vendorPlugin('b'),
    vendorPlugin('c', { installed: false, enabled: false }),
  ];
  answers['list-host-plugins'] = { success: true, plugins };
  answers['subscription-status'] = { success: true, connected: true };
  await refreshConnectorsSlowBackground('m');
  await refreshConnectorsSlowBackground('m');
  expect(callsOf('subscription-status')).toBe(2);
  const isConnected = (vendor: string) => connectorsOf('m')?.subscriptionStatuses.get(vendor)?.connected;
  expect(['a', 'b', 'c'].map(isConnected)).toEqual([true, true, false]);
  await refreshConnectorsSlowBackground('m', { forceSubscriptionProbe: true });
  await vi.advanceTimersByTimeAsync(60_000);
  await refreshConnectorsSlowBackground('m');
  expect(callsOf('subscription-status')).toBe(6);
});

test('a refresh that began before a sign-out from a vendor does not undo it', async () => {
  answers['list-host-plugins'] = { success: true, plugins: [vendorPlugin('a'), vendorPlugin('b')] };
  const probes = answerLater('subscription-status');
  const refresh = refreshConnectorsSlowBackground('m');
  // Two probes may run at once, so both vendors are being asked before either gets an answer.
  await vi.waitFor(() => expect(probes).toHaveLength(2));
  probes[0]?.({ success: true, connected: true });
  // This begins a newer run and claims vendor `a`. The refresh may then still write `b`, but its
  // claim on `a` fails, although the machine said connected.
  updateConnectorSubscriptionStatus('m', 'a', connected('a', false));
  probes[1]?.({ success: true, connected: true });
  await refresh;
  // Both vendors were asked or set within the minute, so this refresh reuses the stored statuses.
  // A third probe would never be answered and the test would hang.
  await refreshConnectorsSlowBackground('m');
  const statuses = connectorsOf('m')?.subscriptionStatuses;
  expect([statuses?.get('a')?.connected, statuses?.get('b')?.connected]).toEqual([false, true]);
});

test('a sign-out before the connectors were first shown counts more than what the device keeps', async () => {
  answers['list-host-plugins'] = { success: true, plugins: [vendorPlugin('a')] };
  answers['subscription-status'] = { success: true, connected: true };
  await refreshConnectorsFast('m');
  await vi.advanceTimersByTimeAsync(0);
  // This empties the store but leaves the disk, where `a` is still connected. The update below
  // must load that copy first and then lay its own status over it; otherwise the next refresh
  // would bring the old status back.
  useConnectorsStore.getState().resetAll();
  updateConnectorSubscriptionStatus('m', 'a', connected('a', false));
  await refreshConnectorsFast('m');
  await vi.advanceTimersByTimeAsync(0);
  expect(connectorsOf('m')?.subscriptionStatuses.get('a')?.connected).toBe(false);
});

test('after a change the store is fresh, and still has what the machine could install', async () => {
  const offered = HostPluginSchema.parse({ id: 'offered', installed: false, enabled: false });
  vi.mocked(fetchPluginCatalog).mockResolvedValue([offered]);
  await refreshConnectorsFast('m');
  const hasOffer = () => connectorsOf('m')?.hostPlugins.some(({ id }) => id === 'offered');
  // The fast refresh doesn't wait for the slow stage that brings the catalogue, so the test has
  // to.
  await vi.waitFor(() => expect(hasOffer()).toBe(true));

  // The status changes when the machine handles the pause. The store can therefore show `paused`
  // only if it was read again afterwards.
  answers['inbox-disconnect-source'] = () => {
    answers['inbox-source-status'] = status('paused');
    return { success: true };
  };
  expect(await pauseConnectorSource('m', 'mail')).toBe(true);
  // The offered plugin survives because the fast stage keeps the plugins it knows and leaves
  // replacing them to the slow stage.
  expect([stateOfMail(), hasOffer()]).toEqual(['paused', true]);
  await refreshConnectorsFast('m', { force: true });
  expect(hasOffer()).toBe(true);

  answers['inbox-disconnect-source'] = { success: false };
  // A refused pause changed nothing on the machine, so it must not cost another read of the
  // status.
  const callsBefore = callsOf('inbox-source-status');
  expect(await pauseConnectorSource('m', 'mail')).toBe(false);
  expect(callsOf('inbox-source-status')).toBe(callsBefore);
});

test('where a deployment has no catalogue, the plugins of the machine itself are shown', async () => {
  vi.mocked(fetchPluginCatalog).mockRejectedValue(new Error('none'));
  const shown = () => connectorsOf('m')?.hostPlugins.map(({ id }) => id);
  await refreshConnectorsFast('m');
  expect(shown()).toEqual(['p']);
  await refreshConnectorsSlowBackground('m');
  answers['list-host-plugins'] = { success: true, plugins: [{ id: 'p' }, { id: 'new' }] };
  // Without this the cached list, which lacks `new`, could answer again. The slow stage is what
  // finally replaces the shown plugins, as the fast one keeps a list that isn't empty.
  invalidateHostPluginQueryCache('m');
  await refreshConnectorsFast('m');
  await refreshConnectorsSlowBackground('m');
  expect(shown()).toEqual(['p', 'new']);
});

test('how a source deals with groups is requested until the machine answers, and again after a change', async () => {
  expect(await fetchConnectorInstanceGroup('m', 'mail')).toBeNull();
  answers['inbox-rooms'] = { success: true, data: { fullGroupSupported: false } };
  expect(await fetchConnectorInstanceGroup('m', 'mail')).toBeNull();
  expect(await fetchConnectorInstanceGroup('m', 'mail')).toBeNull();
  // Three requests, two calls: the first failed and was not remembered, the second learned that
  // whole groups are unsupported, and the third took that null from the store.
  expect(callsOf('inbox-rooms')).toBe(2);
  answers['inbox-rooms'] = { success: true, data: { fullGroupSupported: true } };
  answers['inbox-room-policy-set'] = { success: false, error: 'no model' };
  // Not awaited yet, so that the loading flag can be seen while the change is under way. The
  // machine refuses the change, yet the group state is read again and now shows support.
  const change = setConnectorGroupDefaultMode('m', 'mail', true);
  const isLoading = () => connectorsOf('m')?.groupLoadingBySource.get('mail');
  expect(isLoading()).toBe(true);
  expect(await change).toEqual({ ok: false, error: 'no model' });
  expect(isLoading()).toBe(false);
  expect(connectorsOf('m')?.groupBySource.get('mail')).toMatchObject({ fullGroupSupported: true });
});
