// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { openPromptDraft } from '@/components/drafts/promptDraft';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { Modal } from '@/modal/modalManager';
import { apiSocket } from '@/sync/apiSocket';
import { type HostPlugin, HostPluginSchema } from '@/sync/hostPlugins/hostPlugin';
import { drawHook } from '@/utils/drawHook.fixture';
import { usePluginActions } from './usePluginActions';

vi.mock('@/components/drafts/promptDraft', () => ({ openPromptDraft: vi.fn() }));

const platforms = [{ platform: 'all', archiveUrl: 'https://p.example/a.zip', sha256: 'a' }];
const published = { latestVersion: '2.0.0', releases: [{ version: '2.0.0', platforms }] };
const plugin = (id: string, fields: object = {}) =>
  HostPluginSchema.parse({ id, enabled: false, package: published, ...fields });

const season = { id: 'season', title: 'Season', prompt: 'Plan the season.' };

const ask = vi.spyOn(apiSocket, 'machineRPC');
const alert = vi.spyOn(Modal, 'alert').mockReturnValue();
vi.spyOn(Modal, 'confirm').mockResolvedValue(true);
const onBack = vi.fn();
const onInstalled = vi.fn(async () => {});

beforeEach(() => {
  vi.clearAllMocks();
  ask.mockReset().mockResolvedValue({ success: true, version: '2.0.1' });
  vi.mocked(openPromptDraft).mockResolvedValue({ kind: 'wobba', sessionId: 's' });
});

const draw = (shown: HostPlugin, others: HostPlugin[] = []) =>
  drawHook(() =>
    usePluginActions({
      plugin: shown,
      machineId: 'desk',
      targetPlatform: 'linux-x64',
      allPlugins: [shown, ...others],
      onInstalled,
      onBack,
    }),
  );
const changes = () =>
  ask.mock.calls.map(([, method, { pluginId }]) => `${method.replace(/-host-plugin.*/, '')} ${pluginId}`);

test('a suggestion installs the plugin and turns on what it needs, before its conversation opens', async () => {
  const hook = draw(plugin('calendar', { name: 'Calendar', dependencies: ['journal', 'unknown'] }), [
    plugin('journal'),
  ]);
  act(() => hook.now().start(season));
  await act(() => vi.waitFor(() => expect(openPromptDraft).toHaveBeenCalled()));
  expect(changes()).toEqual([
    'install calendar',
    'install journal',
    'set journal',
    'set unknown',
    'set calendar',
  ]);
  expect(openPromptDraft).toHaveBeenCalledWith({
    machineId: 'desk',
    prompt: season.prompt,
    isHere: expect.any(Function),
  });
  // The list that was passed in doesn't contain the new version yet.
  expect(hook.now().model.version).toBe('2.0.1');
});

test('a dependency that cannot be installed ends the setup, and the reason is shown', async () => {
  const hook = draw(plugin('calendar', { package: null, dependencies: ['journal'] }), [plugin('journal')]);
  ask.mockResolvedValue({ success: false, error: 'The disk is full.' });
  act(() => hook.now().setUp());
  await act(() => vi.waitFor(() => expect(alert).toHaveBeenCalledWith('Error', 'The disk is full.')));
  expect(changes()).toEqual(['install journal']);
  expect(hook.now().isSettingUp).toBe(false);
});

test('a machine that does not enable the plugin says why', async () => {
  ask.mockResolvedValue({ success: false, error: 'Not on this computer.' });
  const hook = draw(plugin('calendar', { package: null }));
  act(() => hook.now().setUp());
  await act(() => vi.waitFor(() => expect(alert).toHaveBeenCalledWith('Error', 'Not on this computer.')));
  expect(onInstalled).not.toHaveBeenCalled();
});

test('a dependency that the machine does not know is reported, and the plugin is turned on all the same', async () => {
  ask.mockImplementation(async (_machine, _method, { pluginId }) =>
    pluginId === 'unknown' ? { success: false, error: 'No such plugin.' } : { success: true },
  );
  const hook = draw(plugin('calendar', { package: null, dependencies: ['unknown'] }));
  act(() => hook.now().setUp());
  await act(() => vi.waitFor(() => expect(alert).toHaveBeenCalledWith('Error', 'No such plugin.')));
  expect(changes()).toEqual(['set unknown', 'set calendar']);
});

test('an installation goes on after its page has closed; a suggestion waits for it, and does not start a second one', async () => {
  const installation = manualCalls<[], unknown>();
  ask.mockImplementation(installation.call);
  const first = draw(plugin('calendar'));
  act(() => first.now().install());
  await act(() => vi.waitFor(() => expect(installation.calls).toHaveLength(1)));
  first.unmount();

  const second = draw(plugin('calendar'));
  expect(second.now()).toMatchObject({ isInstalling: true, progress: 5 });
  act(() => second.now().install());
  await act(async () => second.now().start(season));
  expect(changes()).toEqual(['install calendar']);
  ask.mockResolvedValue({ success: true });
  await installation.answer(0, { success: true });
  await act(() => vi.waitFor(() => expect(openPromptDraft).toHaveBeenCalled()));
  expect(changes()).toEqual(['install calendar', 'set calendar']);
  expect(second.now().isInstalling).toBe(false);
});

test('a user who leaves while a plugin is being removed is not taken back another step', async () => {
  const removal = manualCalls<[], unknown>();
  ask.mockImplementation(removal.call);
  const installed = plugin('calendar', { installed: true, installedVersion: '2.0.0' });
  const hook = draw(installed);
  act(() => hook.now().uninstall());
  await act(() => vi.waitFor(() => expect(removal.calls).toHaveLength(1)));
  hook.unmount();
  await removal.answer(0, { success: true });
  await vi.waitFor(() => expect(onInstalled).toHaveBeenCalled());
  expect(onBack).not.toHaveBeenCalled();
});
