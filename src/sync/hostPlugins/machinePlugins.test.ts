/*
 * Checks what the app shows and does when a machine's plugin list is cached, outdated, late or
 * unavailable, and what enabled plugins contribute to the interface. Answers are queued on the
 * spied `machineRPC` and handed out in the order of the calls, so each test queues them in the
 * order in which the code will ask. Call counts then show whether a result came from the cache or
 * from the machine. Time is faked, which lets the tests pass cache ages and deadlines without
 * waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { isNativeOsHandledLink, resetPluginExternalLinkSchemes } from '@/utils/externalLinks';
import { apiSocket } from '../apiSocket';
import { pluginMessageActions, pluginPageForSlot, pluginSubscriptionOAuthTarget } from './declared';
import { HostPluginSchema } from './hostPlugin';
import { machineUninstallHostPluginPackage } from './installHostPlugin';
import {
  machineListHostPluginRecommendations,
  machineListHostPlugins,
  machineListHostPluginsSoft,
  machineListHostPluginsStrict,
  machineListHostPluginsWithCatalog,
  machineSetHostPluginEnabled,
  resolveRecommendationPrompt,
} from './machinePlugins';
import { fetchPluginCatalog } from './pluginCatalogue';
import { invalidateHostPluginQueryCache } from './queryCache';
import { machineConnectSubscription, machineSubscriptionStatus } from './subscriptionOps';

// The factory provides `fetchPluginCatalog` alone, with an empty catalogue. Tests that list
// plugins with the catalogue therefore turn `refreshPackageIndexes` off, since refreshing needs an
// export that this mock doesn't have.
vi.mock('./pluginCatalogue', () => ({ fetchPluginCatalog: vi.fn(async () => []) }));
const machine = vi.spyOn(apiSocket, 'machineRPC');

beforeEach(() => void vi.useFakeTimers());
// The cache and the link schemes outlive a test, and nearly all tests use the machine `m`, so a
// list left behind would answer the next test's request.
afterEach(() => {
  vi.useRealTimers();
  machine.mockReset();
  invalidateHostPluginQueryCache();
  resetPluginExternalLinkSchemes();
});

const plugin = (fields: object = {}) => ({ id: 'p', ...fields });
const listed = (fields?: object) => ({ success: true, plugins: [plugin(fields)] });
const BUILTIN_IDS = ['norvo.memory', 'agent-secrets'];
const idsOf = ({ plugins }: { plugins: readonly { id: string }[] }) => plugins.map(({ id }) => id);

/** Returns the function that gives the machine's next answer. */
function answerLater(): (answer: unknown) => void {
  // A promise runs its executor at once, so `give` is already the real resolver when the function
  // below is returned.
  let give: (answer: unknown) => void = () => {};
  machine.mockReturnValueOnce(
    new Promise((resolve) => {
      give = resolve;
    }),
  );
  return (answer) => give(answer);
}

test('screens that ask at the same time, or soon after, share one answer', async () => {
  machine.mockResolvedValue(listed());
  await Promise.all([machineListHostPlugins('m'), machineListHostPlugins('m')]);
  await machineListHostPlugins('m');
  expect(machine).toHaveBeenCalledOnce();
  // A project's list is cached apart from the machine's, because plugins can be switched for one
  // project alone.
  await machineListHostPlugins('m', '/project');
  expect(machine).toHaveBeenCalledTimes(2);
  await vi.advanceTimersByTimeAsync(30_000);
  await machineListHostPlugins('m');
  expect(machine).toHaveBeenCalledTimes(3);
});

test('a list that was requested before a switch does not undo it', async () => {
  const answerOld = answerLater();
  const request = machineListHostPlugins('m');
  // The list request must have taken the held-back answer before the switch is sent. Otherwise the
  // switch would take it and wait for an answer that is given only afterwards.
  await vi.dynamicImportSettled();
  machine.mockResolvedValueOnce({ success: true });
  await machineSetHostPluginEnabled('m', 'p', false);

  // Queued before the old answer is released, because the reader discards that answer and asks
  // again at once. The three calls are the old list, the switch and this list; the last read comes
  // from the cache.
  machine.mockResolvedValueOnce(listed({ enabled: false, externalLinks: { schemes: ['zoommtg'] } }));
  answerOld(listed({ enabled: true, externalLinks: { schemes: ['zoommtg'] } }));
  expect((await request).plugins[0]?.enabled).toBe(false);
  expect((await machineListHostPlugins('m')).plugins[0]?.enabled).toBe(false);
  // The outdated list declared this scheme for an enabled plugin, so it must not have been
  // registered from there.
  expect(isNativeOsHandledLink('zoommtg://1')).toBe(false);
  expect(machine).toHaveBeenCalledTimes(3);
});

test.each([
  ['switched off', () => machineSetHostPluginEnabled('m', 'p', false)],
  ['removed', () => machineUninstallHostPluginPackage('m', 'p')],
])('a plugin that the machine has %s without an answer is read again', async (_done, change) => {
  machine.mockResolvedValueOnce(listed({ enabled: true }));
  await machineListHostPlugins('m');
  // A timeout doesn't tell whether the machine made the change. The operation reports failure, yet
  // the cached list has to go, or the plugin would still look enabled.
  machine.mockRejectedValueOnce(new Error('operation has timed out'));
  expect(await change()).toMatchObject({ success: false });
  machine.mockResolvedValueOnce(listed({ enabled: false }));
  expect((await machineListHostPlugins('m')).plugins[0]?.enabled).toBe(false);
});

test('the built-in plugins stand in for a machine that fails, is slow or has none', async () => {
  machine.mockRejectedValueOnce(new Error('offline'));
  const failed = await machineListHostPlugins('m');
  expect(idsOf(failed)).toEqual(BUILTIN_IDS);
  expect(failed.error).toBe('offline');

  const answerLate = answerLater();
  const soft = machineListHostPluginsSoft('m');
  // Reaches the default deadline of `machineListHostPluginsSoft`. The request itself goes on, so
  // its late answer still fills the cache, and the next call gets `p` though no further answer is
  // queued.
  await vi.advanceTimersByTimeAsync(5_000);
  expect(await soft).toMatchObject({ error: 'list-host-plugins timed out' });
  answerLate(listed());
  expect(idsOf(await machineListHostPluginsSoft('m'))).toEqual(['p']);

  // Another machine id is used because `m` now has a cached list, which would hide the empty
  // answer.
  machine.mockResolvedValueOnce({ success: true, plugins: [] });
  const options = { refreshPackageIndexes: false };
  expect(idsOf(await machineListHostPluginsWithCatalog('empty', undefined, options))).toEqual(BUILTIN_IDS);
});

test('the failure of a machine is reported only where the catalogue has nothing to show', async () => {
  const options = { refreshPackageIndexes: false };
  machine.mockRejectedValue(new Error('offline'));
  expect(await machineListHostPluginsWithCatalog('m', '', options)).toMatchObject({ error: 'offline' });
  // With one item in the catalogue, `error` is left out and the reason remains in `machineError`.
  // The strict variant looks at that field, so it rejects although there are plugins to show.
  vi.mocked(fetchPluginCatalog).mockResolvedValueOnce([HostPluginSchema.parse(plugin())]);
  const result = await machineListHostPluginsWithCatalog('m', '', options);
  expect(idsOf(result)).toEqual([...BUILTIN_IDS, 'p']);
  expect(result.error).toBeUndefined();
  // Callers that offer what the machine has get no plugins that may be missing there.
  await expect(machineListHostPluginsStrict('m')).rejects.toThrow('offline');
});

test('recommendations are cached until a plugin is switched, and their prompts are requested', async () => {
  machine.mockImplementation(async (_machine, method) =>
    method === 'list-host-plugin-recommendations' ? { recommendations: [{ id: 'r' }] } : { success: true },
  );
  await machineListHostPluginRecommendations('m');
  expect((await machineListHostPluginRecommendations('m')).recommendations).toMatchObject([{ id: 'r' }]);
  expect(machine).toHaveBeenCalledOnce();
  await machineSetHostPluginEnabled('m', 'p', true, '/project');
  expect(machine.mock.lastCall?.[2]).toEqual({ pluginId: 'p', enabled: true, workdir: '/project' });
  await machineListHostPluginRecommendations('m');
  // The calls are the first read, the switch and a new read, so switching a plugin also drops the
  // cached recommendations.
  expect(machine).toHaveBeenCalledTimes(3);

  machine.mockResolvedValue(listed({ recommendations: [{ id: 'r', prompt: 'Go' }] }));
  // An empty prompt makes the code ask the machine for the plugin's list and take the prompt from
  // the recommendation with the same id.
  expect(await resolveRecommendationPrompt('m', 'p', { id: 'r', prompt: '' })).toBe('Go');
  machine.mockRejectedValue(new Error('offline'));
  const dream = { id: 'norvo-memory-dream', prompt: '' };
  // With the machine offline, the prompt comes from the built-in plugins. Both ids have to match
  // there, so the same recommendation under `p` gives an empty text.
  expect(await resolveRecommendationPrompt('m', 'norvo.memory', dream)).toContain('memory');
  expect(await resolveRecommendationPrompt('m', 'p', dream)).toBe('');
});

test('plugins add actions, pages and sign-ins, but none while they are off', () => {
  const declaring = (id: string, fields: object = {}) =>
    HostPluginSchema.parse({
      id,
      messageActions: [{ id: 'a', rpc: 'go' }, { id: 'no-rpc' }],
      pages: [{ id, slot: 'header' }],
      ...fields,
    });
  // The disabled plugin comes first, so taking simply the first page for the slot would give the
  // wrong one.
  const plugins = [declaring('off', { enabled: false }), declaring('first'), declaring('second')];
  expect(pluginMessageActions(plugins).map(({ pluginId, id }) => `${pluginId}.${id}`)).toEqual([
    'first.a',
    'second.a',
  ]);
  expect(pluginPageForSlot(plugins, 'header')).toMatchObject({ pluginId: 'first', page: { id: 'first' } });
  expect(pluginPageForSlot(plugins, 'elsewhere')).toBeNull();

  // Vendor `a` declares no `oauth` and is passed over, which makes `b` the target although it is
  // second.
  const subscribing = [{ vendor: 'a' }, { vendor: 'b', oauth: { label: 'Sign in' } }];
  const target = pluginSubscriptionOAuthTarget(
    subscribing.map((subscription) => declaring(subscription.vendor, { subscription })),
  );
  expect(target).toEqual({ pluginId: 'b', vendor: 'b', label: 'Sign in' });
});

test('a subscription that can not be read is not connected', async () => {
  // An error without a message is still reported, as the text `error`, so that the failure can be
  // told from a subscription that is merely not connected.
  machine.mockRejectedValue(new Error(''));
  const unknown = { vendor: 'v', loggedIn: false, granted: false, connected: false, error: 'error' };
  expect(await machineSubscriptionStatus('m', 'v')).toEqual(unknown);
  expect(await machineConnectSubscription('m', 'v')).toEqual({ ...unknown, success: false });
  machine.mockResolvedValue({ vendor: 'v', loggedIn: true, granted: true, connected: true });
  expect(await machineSubscriptionStatus('m', 'v')).toMatchObject({ connected: true });
});
