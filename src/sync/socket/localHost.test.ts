/*
 * Tests the calls to the local daemon against fakes of the desktop host and the Android package. A
 * test loads a fresh module and may then put a handler into the shared `device` object, which the
 * fakes consult at each call, so the handler can be swapped midway. The fakes record the commands
 * that reach them, and the tests compare these with the exact form that each host gets. Fake
 * timers drive the polling for host info.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clientFlightRecorder } from './clientFlightRecorder';

type Command = [command: string, args?: unknown];

/**
 * Hoisted because the `vi.mock` factories run before the ordinary top-level code here.
 */
const device = vi.hoisted(() => ({
  /** The desktop host around the app, if there is one. */
  desktop: null as ((command: string) => unknown) | null,
  android: null as ((method: string) => unknown) | null,
  commands: [] as Command[],
}));

vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => device.desktop !== null,
  invokeDesktopHost: async (...command: Command) => {
    // Thrown before the command is recorded, so a call without a host leaves `commands` empty.
    if (!device.desktop) throw new Error('not tauri');
    device.commands.push(command);
    return device.desktop(command[0]);
  },
}));

vi.mock('@/platform/androidHost', () => ({
  hasEmbeddedAndroidDaemon: () => device.android !== null,
  callAndroidOwnerRpc: async (...command: Command) => {
    device.commands.push(command);
    return device.android?.(command[0]);
  },
}));

/** Loads the module afresh, since it caches the daemon's info. */
async function startApp() {
  vi.resetModules();
  return import('./localHost');
}

beforeEach(() => {
  vi.useFakeTimers();
  device.desktop = null;
  device.android = null;
  device.commands = [];
  clientFlightRecorder.clear();
});

afterEach(() => {
  vi.useRealTimers();
});

const params = { 'x-norvo-action-id': 'act' };

test('the desktop host gets scope and operation apart, unless the operation carries its scope', async () => {
  const { localRpc, localOwnerOnlyRpc } = await startApp();
  device.desktop = () => '{"as": "it came"}';
  expect(await localRpc('m', 'x', params)).toBe('{"as": "it came"}');
  // The operation `m:x` already starts with the scope `m`, so the scope goes out as null.
  await localRpc('m', 'm:x', params);
  await localOwnerOnlyRpc('secret-reveal', { id: 1 });
  expect(device.commands).toEqual([
    ['norvo_host_ipc', { method: 'x', scopeId: 'm', params }],
    ['norvo_host_ipc', { method: 'm:x', scopeId: null, params }],
    ['norvo_host_ipc', { method: 'secret-reveal', scopeId: null, params: { id: 1 } }],
  ]);
});

test('an older host gets its own command, but only when it lacks the newer one', async () => {
  const { localRpc, localOwnerOnlyRpc } = await startApp();
  device.desktop = (command) => {
    // Thrown as a plain string. It names the command and says `not found`; both are needed before
    // the older command is tried.
    if (command === 'norvo_host_ipc') throw 'command norvo_host_ipc not found';
    return 'done';
  };
  expect(await localRpc('m', 'm:x', params)).toBe('done');
  expect(device.commands[1]).toEqual(['local_rpc', { method: 'm:x', scopeId: 'm', params }]);
  await expect(localOwnerOnlyRpc('x', {})).rejects.toContain('not found');

  // This error doesn't name the command, so it counts as a failure of the call itself and is
  // passed on without a second attempt.
  device.desktop = () => Promise.reject(new Error('busy'));
  device.commands = [];
  await expect(localRpc('m', 'x', params)).rejects.toThrow('busy');
  expect(device.commands).toHaveLength(1);
});

test('the host inside the Android package gets one name', async () => {
  const { localRpc, localOwnerOnlyRpc } = await startApp();
  device.android = () => 'done';
  expect(await localRpc('s', 'x', params, 'sessionRPC')).toBe('done');
  await localRpc('s', 's:x', params);
  await localOwnerOnlyRpc('x', {});
  expect(device.commands).toEqual([
    ['s:x', params],
    ['s:x', params],
    ['x', {}],
  ]);
});

test('without a daemon a local call fails, and there is no host info', async () => {
  const { getLocalHostInfo, localRpc } = await startApp();
  await expect(localRpc('m', 'x', {})).rejects.toThrow('not tauri');
  expect(await getLocalHostInfo({ waitMs: 1000 })).toBeNull();
  expect(device.commands).toEqual([]);
});

test('a daemon that is still starting is polled until the wait is over, and its answer is cached', async () => {
  const { getLocalHostInfo } = await startApp();
  device.desktop = () => Promise.reject(new Error('starting'));
  const long = getLocalHostInfo({ waitMs: 1000 });
  // Joins the first lookup, which waits at least as long, and so sends no commands of its own.
  const shared = getLocalHostInfo({ waitMs: 500 });
  await vi.advanceTimersByTimeAsync(1000);
  expect([await long, await shared]).toEqual([null, null]);
  // Attempts run at 0, 250, 500 and 750 ms; after the last, another pause would reach the deadline
  // of 1000 ms.
  expect(device.commands).toHaveLength(4);

  device.commands = [];
  const longer = getLocalHostInfo({ waitMs: 12_000 });
  // The first attempt has already met the `starting` handler, so this one answers from the second
  // attempt on, at 250 ms.
  device.desktop = (command) => {
    if (command === 'norvo_host_ipc_info') throw new Error('unknown command norvo_host_ipc_info');
    return { machineId: 'here', host: 'desk' };
  };
  await vi.advanceTimersByTimeAsync(250);
  const info = { machineId: 'here', host: 'desk' };
  expect([await longer, await getLocalHostInfo()]).toEqual([info, info]);
  expect(device.commands.map(([command]) => command)).toEqual([
    'norvo_host_ipc_info',
    'norvo_host_ipc_info',
    'get_local_host_info',
  ]);
  device.desktop = () => ({ machineId: 'moved' });
  expect(await getLocalHostInfo({ forceRefresh: true })).toEqual({ machineId: 'moved' });
});
