/** Launches the update code anew with a service that the test plays. What the device has stored stays. */
import { vi } from 'vitest';
import * as keyValueStore from '@/platform/keyValueStore';
import type { OtaService } from '@/platform/otaService';

/**
 * By default the service is on, finds nothing and runs no update, which events report as
 * `embedded`. `satisfies` checks the shape and still leaves the mock types visible, so a test can
 * call `service.check.mockResolvedValue`.
 */
export function fakeOtaService(runningId: string | null = null, enabled = true) {
  return {
    enabled,
    runningId,
    check: vi.fn<OtaService['check']>(async () => ({ isAvailable: false })),
    download: vi.fn<OtaService['download']>(async () => ({ isStaged: false })),
    restart: vi.fn<OtaService['restart']>(async () => {}),
    setRequestParam: vi.fn<OtaService['setRequestParam']>(async () => {}),
  } satisfies OtaService;
}

export async function launchOta(service = fakeOtaService()) {
  // Gives module variables such as `isSettled` and `lastStartedAt` their initial values again.
  // `vi.doMock` isn't hoisted and only affects later imports, so the mocks must be in place before
  // the dynamic imports below.
  vi.resetModules();
  const trackEvent = vi.fn();
  vi.doMock('@/platform/otaService', () => ({ otaService: service }));
  // Hands every launch the same store module, so a guard written in one launch is found by the
  // next.
  vi.doMock('@/platform/keyValueStore', () => keyValueStore);
  vi.doMock('@/track/tracking', () => ({ trackEvent }));
  const { checkForOtaUpdate, reloadApp } = await import('./otaUpdates');
  const { useOtaStore } = await import('./otaStore');
  const reported = async () => {
    // Events are sent without being awaited, after a dynamic import of the tracking module.
    await vi.dynamicImportSettled();
    return trackEvent.mock.calls.map(([event]) => event);
  };
  return { service, checkForOtaUpdate, reloadApp, state: useOtaStore.getState, reported };
}
