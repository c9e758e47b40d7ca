// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storage } from '@/sync/store/storage';
import { drawHook } from '@/utils/drawHook.fixture';
import { DESKTOP_UPDATE_CHECK_INTERVAL_MS, useTauriUpdate } from './useTauriUpdate';

const host = vi.hoisted(() => ({
  inside: true,
  commands: {} as Record<string, () => unknown>,
  called: [] as string[],
  emitProgress: (_percent: unknown) => {},
}));

vi.mock('@/platform/reloadApp', () => ({ reloadApp: async () => void host.called.push('reload') }));
vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => host.inside,
  invokeDesktopHost: async (name: string) => {
    host.called.push(name);
    const command = host.commands[name];
    if (!command) throw new Error(`${name} failed`);
    return command();
  },
  subscribeDesktopHost: async (_event: string, handler: (percent: unknown) => void) => {
    host.emitProgress = handler;
    return () => {};
  },
}));

const OFFER = {
  available: true,
  version: '2.0.0',
  notes: null,
  installBlocked: null,
  lastApplyFailure: null,
};
const BLOCKED = { reason: 'mounted-volume', bundlePath: '/Volumes/Norvo' };
const FAILURE = { expectedVersion: '2.0.0', actualVersion: '1.0.0', reason: 'locked', atMs: 1 };

let drawn: ReturnType<typeof drawHook<ReturnType<typeof useTauriUpdate>>>;
const update = () => drawn.results.at(-1) ?? expect.fail('not drawn');
const isDialogOpen = () => storage.getState().showDesktopUpdateModal;

function check(answer: unknown) {
  host.commands.velopack_check = () => answer;
  return act(() => update().checkForUpdate());
}

/** Returns the function that completes the download. */
async function startDownload() {
  let finish = () => {};
  host.commands.velopack_download = () => new Promise<void>((resolve) => (finish = resolve));
  await act(async () => void update().startDownload());
  return () => act(async () => finish());
}

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(host, { inside: true, commands: {}, called: [] });
  storage.setState({ desktopUpdateStatus: null, showDesktopUpdateModal: false });
  drawn = drawHook(useTauriUpdate);
});
afterEach(() => {
  drawn.unmount();
  vi.useRealTimers();
});

test.each([
  [null, { kind: 'none' }],
  [{ ...OFFER, available: false }, { kind: 'none' }],
  [OFFER, { kind: 'available', version: '2.0.0' }],
  [{ ...OFFER, installBlocked: BLOCKED }, { kind: 'install-blocked' }],
  [
    { ...OFFER, lastApplyFailure: FAILURE },
    { kind: 'not-applied', retryVersion: '2.0.0' },
  ],
  [
    { ...OFFER, available: false, lastApplyFailure: FAILURE },
    { kind: 'not-applied', retryVersion: null },
  ],
])('the answer %j requests %j', async (answer, attention) => {
  await check(answer);
  expect(update().attention).toMatchObject(attention);
});

test('the dialog opens automatically once for each problem, but never for an available update', async () => {
  const opensFor = async (answer: object) => {
    act(() => storage.getState().setShowDesktopUpdateModal(false));
    await check({ ...OFFER, ...answer });
    return isDialogOpen();
  };
  expect(await opensFor({})).toBe(false);
  expect(await opensFor({ lastApplyFailure: { ...FAILURE, atMs: 2 } })).toBe(true);
  expect(await opensFor({ lastApplyFailure: { ...FAILURE, atMs: 2 } })).toBe(false);
  expect(await opensFor({ lastApplyFailure: { ...FAILURE, atMs: 3 } })).toBe(true);

  await check(null);
  await check(OFFER);
  expect(isDialogOpen()).toBe(false);
});

test('a download is complete only when it has ended, whatever is reported, checked or started meanwhile', async () => {
  await check(OFFER);
  const finish = await startDownload();
  for (const [percent, progress] of [
    [40, 40],
    ['soon', undefined],
    [150, 99],
  ]) {
    act(() => host.emitProgress(percent));
    expect(update().progress).toBe(progress);
  }

  await act(() => vi.advanceTimersByTimeAsync(DESKTOP_UPDATE_CHECK_INTERVAL_MS));
  await act(async () => void update().startDownload());
  expect(update().downloading).toBe(true);
  expect(host.called).toEqual(['velopack_check', 'velopack_download']);

  await finish();
  act(() => host.emitProgress(90));
  expect(update()).toMatchObject({ downloading: false, progress: 100 });
});

test('the answer of a check that began before the download leaves it running', async () => {
  await check(OFFER);
  let answer = (_answer: unknown) => {};
  host.commands.velopack_check = () => new Promise((resolve) => (answer = resolve));
  await act(async () => void update().checkForUpdate());
  const finish = await startDownload();
  await act(async () => answer(OFFER));
  expect(update().downloading).toBe(true);
  await finish();
});

test.each([
  [OFFER, 'velopack_download failed'],
  [{ ...OFFER, version: null }, 'No update data available'],
  [
    { ...OFFER, installBlocked: BLOCKED },
    'Norvo must be moved to the Applications folder before it can update.',
  ],
])('a download of %j fails with "%s"', async (answer, error) => {
  await check(answer);
  await act(() => update().startDownload());
  expect(update()).toMatchObject({ error, downloading: false, progress: undefined });
});

test('a failed check reports its error and withdraws the offer', async () => {
  await check(OFFER);
  host.commands = {};
  await act(() => expect(update().checkForUpdate()).rejects.toThrow('velopack_check failed'));
  expect(update()).toMatchObject({ available: false, checking: false });
});

test('a restart tries each method in turn', async () => {
  await update().relaunchApp();
  expect(host.called).toEqual(['velopack_apply_and_restart', 'restart_app', 'reload']);
});

test('it checks automatically after the start and every four hours, but only in the desktop host', async () => {
  await act(() => vi.advanceTimersByTimeAsync(3_000));
  expect(host.called).toHaveLength(1);
  await act(() => vi.advanceTimersByTimeAsync(DESKTOP_UPDATE_CHECK_INTERVAL_MS - 3_000));
  expect(host.called).toHaveLength(2);

  host.inside = false;
  await check(OFFER);
  expect(host.called).toHaveLength(2);
});
