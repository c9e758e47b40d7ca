import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  callAndroidOwnerRpc,
  configureAndroidLocalModel,
  hasEmbeddedAndroidDaemon,
  isAndroidLocalDaemonConnected,
  listenAndroidLocalDaemonEvent,
  startAndroidAccountBind,
  startAndroidPhoneUseHost,
} from './androidHost';
import {
  getAndroidPhoneUseStatus,
  openAndroidLocalFile,
  openAndroidPhoneUseConsole,
} from './androidPhoneUse';
import type { NorvoPhoneUseModule } from './norvoPhoneUse';

const native = vi.hoisted(() => ({
  module: null as Partial<NorvoPhoneUseModule> | null,
  emit: (_value: unknown) => {},
}));

vi.mock('./norvoPhoneUse', () => ({
  norvoPhoneUseModule: () => native.module,
  listenDeviceEvent: (_name: string, handler: (value: unknown) => void) => {
    native.emit = handler;
    return () => {};
  },
}));

const never = () => new Promise<never>(() => {});

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

test('without the native module the host is absent, and what needs it fails by name', async () => {
  native.module = null;
  expect(hasEmbeddedAndroidDaemon()).toBe(false);
  expect(await isAndroidLocalDaemonConnected()).toBe(false);
  expect(await startAndroidPhoneUseHost()).toBe(false);
  expect(await openAndroidPhoneUseConsole()).toBe(false);
  expect(await getAndroidPhoneUseStatus()).toBeNull();
  await expect(callAndroidOwnerRpc('x')).rejects.toThrow('NorvoPhoneUse native module unavailable');
  await expect(startAndroidAccountBind('https://server')).rejects.toThrow('Not on Android');
  await expect(openAndroidLocalFile('/a', '*/*')).rejects.toThrow('NorvoPhoneUse.openLocalFile unavailable');
});

test('a local model is configured with its values as they are, and the console opens', async () => {
  native.module = { configureModel: async (...values) => values, openConsole: async () => 'open' };
  expect(await configureAndroidLocalModel('a', 2, null, true)).toEqual(['a', 2, null, true]);
  expect(await openAndroidPhoneUseConsole()).toBe('open');
});

test('an owner call carries and brings JSON, and an empty answer is null', async () => {
  const ownerRpc = vi.fn(async (method: string, params: string) =>
    method === 'echo' ? `{"got":${params}}` : '',
  );
  native.module = { ownerRpc };
  expect(await callAndroidOwnerRpc('echo', { a: 1 })).toEqual({ got: { a: 1 } });
  expect(await callAndroidOwnerRpc('quiet')).toBeNull();
  expect(ownerRpc).toHaveBeenLastCalledWith('quiet', '{}');
});

test.each([
  ['an owner call', 15_000, 'NorvoPhoneUse.ownerRpc(slow)', () => callAndroidOwnerRpc('slow')],
  ['a long bind', 125_000, 'NorvoPhoneUse.startAccountBind', () => startAndroidAccountBind('https://server')],
  [
    'a short bind',
    15_000,
    'NorvoPhoneUse.startAccountBind',
    () => startAndroidAccountBind('https://server', 5),
  ],
])('%s is given up after its own deadline', async (_name, deadlineMs, label, call) => {
  native.module = { ownerRpc: never, startAccountBind: never };
  const settled = vi.fn();
  call().catch(settled);
  await vi.advanceTimersByTimeAsync(deadlineMs - 1);
  expect(settled).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(settled.mock.calls[0]?.[0]).toMatchObject({
    name: 'AbortError',
    message: `${label} timed out after ${deadlineMs}ms`,
  });
});

test.each<[string, Partial<NorvoPhoneUseModule>, boolean]>([
  ['the module knows', { isLocalDaemonConnected: async () => true, ownerRpc: never }, true],
  ['the module says no', { isLocalDaemonConnected: async () => false }, false],
  ['an older module is asked by an owner call', { ownerRpc: async () => '{}' }, true],
  ['a refused owner call', { ownerRpc: () => Promise.reject(new Error('down')) }, false],
  ['a silent host', { ownerRpc: never }, false],
])('liveness: %s', async (_name, module, connected) => {
  native.module = module;
  const probe = isAndroidLocalDaemonConnected();
  await vi.advanceTimersByTimeAsync(3_000);
  expect(await probe).toBe(connected);
});

test('only readable events of the requested channel reach the handler, whose error stops nothing else', () => {
  const received: unknown[] = [];
  listenAndroidLocalDaemonEvent('mine', ({ payload }) => {
    received.push(payload);
    throw new Error('handler');
  });
  for (const value of [
    { channel: 'mine', payload: 1 },
    '{"channel":"mine","payload":2}',
    { channel: 'other', payload: 3 },
    '{"channel":"mine",',
    null,
    '7',
  ]) {
    native.emit(value);
  }
  expect(received).toEqual([1, 2]);
});
