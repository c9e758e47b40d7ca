/*
 * Runs whole update checks against a played service and looks at the store, the requests and the
 * reported events. Time is faked, so deadlines and the spacing of checks pass at once. The guard's
 * storage outlasts `launchOta`, which lets one test play several launches in a row.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openKeyValueStore } from '@/platform/keyValueStore';
import { fakeOtaService, launchOta } from './launchOta.fixture';

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  // Otherwise an update marked in one test would be settled as failed in the next.
  openKeyValueStore('ota-apply-guard').clearAll();
});
afterEach(() => vi.useRealTimers());

const force = { force: true };
/**
 * Leaves a request open for good, so only the deadline can end the check.
 */
const never = () => new Promise<never>(() => {});
const offer = (id: string, metadata = {}) => ({ isAvailable: true, manifest: { id, metadata } });
const staged = (id: string) => ({ isStaged: true, manifest: { id } });
/**
 * The text `true` counts like the boolean, and the message is trimmed before it is stored.
 */
const MANDATORY = { mandatory: 'true', message: ' Please restart ' };

test('checks never overlap, and an automatic one waits a minute', async () => {
  const { service, checkForOtaUpdate } = await launchOta();
  // Even the forced call joins the running check, because that is looked at before `force`.
  await Promise.all([checkForOtaUpdate(), checkForOtaUpdate(force)]);
  expect(service.check).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(59_000);
  await checkForOtaUpdate();
  expect(service.check).toHaveBeenCalledTimes(1);
  await checkForOtaUpdate(force);
  expect(service.check).toHaveBeenCalledTimes(2);
  // The forced check at 59 seconds restarted the minute. This lands exactly 60 seconds after it,
  // which is enough.
  vi.advanceTimersByTime(60_000);
  await checkForOtaUpdate();
  expect(service.check).toHaveBeenCalledTimes(3);
});

test('a mandatory update blocks from its discovery on, and is downloaded once', async () => {
  const { service, checkForOtaUpdate, state } = await launchOta();
  service.check.mockResolvedValue(offer('A1', MANDATORY));
  // Looks at the state between discovery and staging. A failed expectation here is caught like a
  // download error and shows up below as a check that returns false.
  service.download.mockImplementation(async () => {
    expect(state()).toMatchObject({ mandatoryPending: true, message: 'Please restart', checking: true });
    return staged('A1');
  });
  expect(await checkForOtaUpdate()).toBe(true);
  expect(state()).toEqual({
    updateAvailable: true,
    mandatory: true,
    mandatoryPending: false,
    message: 'Please restart',
    checking: false,
    checkFailed: false,
    downloadedId: 'a1',
  });
  // The offered id equals the downloaded one, so the check ends with true before any download.
  expect(await checkForOtaUpdate(force)).toBe(true);
  expect(service.download).toHaveBeenCalledTimes(1);
});

test.each([
  ['withdrawn', { isAvailable: false }],
  ['replaced by one that is not', offer('b')],
])('a mandatory update that never arrived and is %s blocks no longer', async (_, answer) => {
  const { service, checkForOtaUpdate, state, reported } = await launchOta();
  service.check.mockResolvedValueOnce(offer('a', MANDATORY));
  service.download.mockImplementation(never);
  const check = checkForOtaUpdate();
  // The offer arrives without delay, so the download's deadline starts at 0 and expires here. The
  // async variant lets promises proceed between timers.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await check).toBe(false);
  expect(state()).toMatchObject({ mandatoryPending: true, checking: false });
  expect(await reported()).toMatchObject([
    { error: 'timeout', ms: 60_000, props: { stage: 'fetch', updateId: 'a', running: 'embedded' } },
  ]);

  service.check.mockResolvedValueOnce(answer);
  // Matters only for the replacement: its download fails, yet the old block is gone, since it is
  // lifted before the download begins.
  service.download.mockRejectedValue(new Error('offline'));
  expect(await checkForOtaUpdate(force)).toBe(false);
  expect(state()).toMatchObject({ mandatoryPending: false, message: null });
});

test('a service that does not answer in time is reported', async () => {
  const { service, checkForOtaUpdate, reported } = await launchOta(fakeOtaService('R'));
  service.check.mockImplementation(never);
  const check = checkForOtaUpdate();
  // The report names no update, as the id is noted only when the download stage begins.
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await check).toBe(false);
  expect(await reported()).toMatchObject([
    { error: 'timeout', props: { stage: 'check', updateId: 'none', running: 'r' } },
  ]);
});

test('an update that could not be staged is not taken for the downloaded one', async () => {
  const { service, checkForOtaUpdate, state, reported } = await launchOta();
  service.check.mockResolvedValue(offer('a', MANDATORY));
  // The fixture's download stages nothing, so the block is lifted again and the failure reported.
  expect(await checkForOtaUpdate()).toBe(false);
  expect(state()).toMatchObject({ updateAvailable: false, mandatoryPending: false, downloadedId: null });
  expect(await reported()).toMatchObject([{ error: 'not_staged' }]);

  service.download.mockResolvedValueOnce(staged('a'));
  await checkForOtaUpdate(force);
  // The staged answer was good for one call, so `b` isn't staged. `a` still waits for its restart,
  // and its id must stay, or the guard would later blame `b`.
  service.check.mockResolvedValue(offer('b'));
  expect(await checkForOtaUpdate(force)).toBe(true);
  expect(state()).toMatchObject({ updateAvailable: true, downloadedId: 'a' });
});

test('an update that a restart failed to apply is offered again but not forced, until it applies', async () => {
  const launchWithUpdate = async (runningId: string | null) => {
    const launched = await launchOta(fakeOtaService(runningId));
    launched.service.check.mockResolvedValue(offer('a', MANDATORY));
    launched.service.download.mockResolvedValue(staged('a'));
    await launched.checkForOtaUpdate();
    return launched;
  };
  const first = await launchWithUpdate(null);
  expect(first.state().mandatory).toBe(true);
  first.service.restart.mockRejectedValue(new Error('busy'));
  // The update is marked before the restart is tried, so the mark is stored although the restart
  // is refused.
  await first.reloadApp();

  // Still nothing is running, so the check first counts a failure for `a` and then no longer
  // treats the offer as mandatory.
  const second = await launchWithUpdate(null);
  expect(await second.reported()).toMatchObject([
    { name: 'ota.apply_mismatch', error: 'not_applied', props: { updateId: 'a', running: 'embedded' } },
  ]);
  expect(second.state()).toMatchObject({ updateAvailable: true, mandatory: false });
  await second.reloadApp();

  // `A` matches the marked `a` regardless of case. That clears its failure, so the same offer is
  // mandatory again.
  const third = await launchWithUpdate('A');
  expect(await third.reported()).toEqual([]);
  expect(third.state().mandatory).toBe(true);
});

test('without a service no request is sent', async () => {
  const { service, checkForOtaUpdate } = await launchOta(fakeOtaService(null, false));
  expect(await checkForOtaUpdate(force)).toBe(false);
  expect(service.check).not.toHaveBeenCalled();
});
