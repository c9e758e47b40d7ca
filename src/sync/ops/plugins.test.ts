import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { storage } from '../store/storage';
import {
  machineCallPluginRpc,
  machineGetHostPluginPage,
  machineStartPluginPageBridge,
  pluginPageParams,
} from './plugins';

const machine = vi.spyOn(apiSocket, 'machineRPC');
const methods = () => machine.mock.calls.map(([, method]) => method);

beforeEach(() => {
  machine.mockReset();
  storage.getState().applyDaemonInfo('m', { version: '1', capabilities: [] });
});

test('a call for an owner reaches only daemons that know owners; an unknown capability is looked up on the machine', async () => {
  const call = (owner: string) => machineCallPluginRpc('m', 'p', 'go', {}, owner);
  await expect(call(' ')).rejects.toThrow('Plugin ownerSessionId must not be empty');
  expect(methods()).toEqual([]);

  machine.mockResolvedValueOnce({ capabilities: ['live'] });
  await expect(call('s')).rejects.toThrow('Target daemon needs an upgrade for project-scoped plugin pages');
  machine.mockResolvedValueOnce({ capabilities: ['plugin-owner-session-scope-v1'] });
  machine.mockResolvedValueOnce({ data: 7 });
  expect(await call('s')).toBe(7);
  expect(methods()).toEqual(['__rpc.hello', '__rpc.hello', 'plugin-rpc']);
  expect(machine.mock.lastCall?.[2]).toMatchObject({ ownerSessionId: 's' });

  machine.mockClear();
  storage.getState().applyDaemonInfo('m', { version: '1', capabilities: ['plugin-owner-session-scope-v1'] });
  machine.mockResolvedValueOnce({ success: true });
  await call('s');
  expect(methods()).toEqual(['plugin-rpc']);
});

test('a page with an owner says why it cannot open; without one it is not there', async () => {
  storage.getState().applyDaemonInfo('m', { version: '1', capabilities: ['plugin-owner-session-scope-v1'] });
  machine.mockResolvedValue({ success: false });
  expect(await machineGetHostPluginPage('m', 'p')).toBeNull();
  expect(await machineStartPluginPageBridge('m', 'p', 's', {})).toBe(false);
  await expect(machineGetHostPluginPage('m', 'p', 'index', 's')).rejects.toThrow(
    'Plugin page admission failed',
  );
  await expect(machineStartPluginPageBridge('m', 'p', 's', {}, 's')).rejects.toThrow(
    'Plugin page bridge admission failed',
  );
  machine.mockResolvedValue({ success: true, data: { html: '<p>' } });
  expect(await machineGetHostPluginPage('m', 'p', 'index', 's')).toEqual({ html: '<p>' });
  expect(await machineStartPluginPageBridge('m', 'p', 's', {})).toBe(true);
});

test('stored parameters never choose the project or session that a page acts for', () => {
  const stored = { tab: 1, workdir: '/a', cwd: '/a', project_dir: '/a', projectDir: '/a', sessionId: 'a' };
  expect(pluginPageParams({ ...stored, ownerSessionId: 'a' }, { sessionId: 'b' })).toEqual({
    tab: 1,
    sessionId: 'b',
  });
});
