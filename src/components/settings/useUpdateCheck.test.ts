// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { Modal } from '@/modal/modalManager';
import { useOtaStore } from '@/sync/ota/otaStore';
import { drawHook } from '@/utils/drawHook.fixture';
import { useUpdateCheck } from './useUpdateCheck';

/**
 * `vi.mock` is moved above the imports, so a mock that its factory uses has to be hoisted as well.
 */
const refreshNativeUpdate = vi.hoisted(() => vi.fn(async () => true));
vi.mock('@/sync/engine/lazySync', () => ({ loadSync: async () => ({ sync: { refreshNativeUpdate } }) }));

// `true` replaces the whole state instead of merging, so `checkFailed` can't leak into the next
// row.
beforeEach(() => useOtaStore.setState(useOtaStore.getInitialState(), true));

// "Up to date" may appear only if both checks worked; one failure of either is enough for the
// error.
test.each([
  [true, false, 'Check for Updates'],
  [false, false, 'Update check failed'],
  [true, true, 'Update check failed'],
])('package checked: %s, script check failed: %s → "%s"', async (isPackageChecked, checkFailed, title) => {
  const alert = vi.spyOn(Modal, 'alert').mockImplementation(() => {});
  refreshNativeUpdate.mockResolvedValue(isPackageChecked);
  useOtaStore.setState({ checkFailed });
  const { now } = drawHook(useUpdateCheck);
  await act(async () => now().check());
  // Reads the latest call, as the spy may still hold those of earlier rows.
  expect(alert.mock.lastCall?.[0]).toBe(title);
});
