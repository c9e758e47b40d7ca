// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { Modal } from '@/modal/modalManager';
import { apiSocket } from '@/sync/apiSocket';
import { HostPluginSchema } from '@/sync/hostPlugins/hostPlugin';
import { hostPluginLists } from '@/sync/hostPlugins/hostPluginLists';
import { fetchPluginCatalog } from '@/sync/hostPlugins/pluginCatalogue';
import { invalidateHostPluginQueryCache } from '@/sync/hostPlugins/queryCache';
import { drawHook } from '@/utils/drawHook.fixture';
import { usePluginList } from './usePluginList';

vi.mock('@/sync/hostPlugins/pluginCatalogue', async (original) => ({
  ...(await original()),
  fetchPluginCatalog: vi.fn(),
}));

const ask = vi.spyOn(apiSocket, 'machineRPC');
const alert = vi.spyOn(Modal, 'alert').mockReturnValue();
const release = {
  version: '2.0.0',
  platforms: [{ platform: 'all', archiveUrl: 'https://p.example/a.zip', sha256: 'a' }],
};
const MANAGED = HostPluginSchema.parse({
  id: 'managed',
  name: 'Managed',
  autoInstall: true,
  package: { latestVersion: '2.0.0', releases: [release] },
});

/** The machine's answers, by operation. */
let answers: Record<string, () => unknown>;
/** Each test has its own machine, since the lists of machines are cached. */
let machineId = '';
beforeEach(({ task }) => {
  machineId = task.name;
  invalidateHostPluginQueryCache();
  vi.mocked(fetchPluginCatalog).mockResolvedValue([]);
  alert.mockClear();
  answers = { 'list-host-plugins': () => ({ plugins: [{ id: 'journal', enabled: false }] }) };
  ask.mockReset().mockImplementation(async (_machine, method) => answers[method]?.());
});

const calls = () => ask.mock.calls.map(([, method]) => method);
const drawList = async () => {
  const hook = drawHook(() => usePluginList(machineId, 'linux'));
  expect(hook.now().plugins.map(({ id }) => id)).toContain('norvo.memory');
  await act(() => vi.waitFor(() => expect(hook.now().loading).toBe(false)));
  const plugin = (id: string) =>
    hook.now().plugins.find((other) => other.id === id) ?? expect.fail(`no ${id}`);
  return { hook, plugin };
};

test('a switch moves at once, stays while an older list arrives, and moves back when the machine refuses', async () => {
  const { hook, plugin } = await drawList();
  const operation = manualCalls<[], unknown>();
  answers['set-host-plugin-enabled'] = operation.call;
  act(() => hook.now().toggle(plugin('journal'), true));
  expect(plugin('journal')).toMatchObject({ enabled: true, status: 'enabled' });
  await act(() => hook.now().reload());
  expect(plugin('journal').enabled).toBe(true);

  await operation.answer(0, { success: false, error: 'It is in use.' });
  await vi.waitFor(() => expect(plugin('journal').enabled).toBe(false));
  expect(alert).toHaveBeenCalledWith('Plugin Update Failed', 'It is in use.');
});

test('an upgrade that the machine does not confirm is reported as failed', async () => {
  const outdated = { ...MANAGED, installed: true, installedVersion: '1.0.0', autoInstall: false };
  answers['list-host-plugins'] = () => ({ plugins: [outdated] });
  answers['install-host-plugin-from-artifacts'] = () => ({});
  const { hook, plugin } = await drawList();
  await act(async () => hook.now().upgrade(plugin('managed')));
  await vi.waitFor(() => expect(alert).toHaveBeenCalledOnce());
  expect(alert.mock.calls[0]?.[1]).toBe('Unknown plugin upgrade error');
});

test('an essential plugin is not switched', async () => {
  answers['list-host-plugins'] = () => ({ plugins: [{ id: 'core', essential: true }] });
  const { hook, plugin } = await drawList();
  act(() => hook.now().toggle(plugin('core'), false));
  expect(plugin('core').enabled).toBe(true);
  expect(calls()).not.toContain('set-host-plugin-enabled');
});

test('nothing is installed automatically on a machine that did not list its plugins', async () => {
  vi.mocked(fetchPluginCatalog).mockResolvedValue([MANAGED]);
  answers['list-host-plugins'] = () => {
    throw new Error('asleep');
  };
  const { hook } = await drawList();
  await act(async () => {});
  expect(hook.now().plugins.map(({ id }) => id)).toContain('managed');
  expect(calls()).not.toContain('install-host-plugin-from-artifacts');
});

test('the plugins of a machine that answers late replace the catalogue, and stay once it is gone', async () => {
  vi.mocked(fetchPluginCatalog).mockResolvedValue([MANAGED]);
  // Loads what is loaded on first use, which fake timers don't wait for.
  await hostPluginLists.read('another machine');
  const operation = manualCalls<[], unknown>();
  answers['list-host-plugins'] = operation.call;
  vi.useFakeTimers();
  const hook = drawHook(() => usePluginList(machineId, 'linux'));
  await act(() => vi.advanceTimersByTimeAsync(5_000));
  vi.useRealTimers();
  const ids = () => hook.now().plugins.map(({ id }) => id);
  expect(ids()).toContain('managed');
  expect(hook.now().error?.message).toBe('list-host-plugins timed out');
  const journal = { plugins: [{ id: 'journal' }] };
  answers['list-host-plugins'] = () => journal;
  await act(() => operation.answer(0, journal));
  await act(() => vi.waitFor(() => expect(ids()).toContain('journal')));
  expect(hook.now().error).toBeNull();

  answers['list-host-plugins'] = () => {
    throw new Error('asleep');
  };
  await act(async () => invalidateHostPluginQueryCache(machineId));
  await act(() => vi.waitFor(() => expect(hook.now().error?.message).toBe('asleep')));
  expect(ids()).toContain('journal');

  // The details of a plugin have a route of their own.
  const details = drawHook(() => usePluginList(machineId, 'linux'));
  await act(() => vi.waitFor(() => expect(details.now().loading).toBe(false)));
  expect(details.results.every(({ plugins }) => plugins.some(({ id }) => id === 'journal'))).toBe(true);
});
