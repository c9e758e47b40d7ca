/*
 * Checks that concurrent lookups of this device's machine id share one request, that a null answer
 * is not kept, and that a found id is.
 */
import { expect, test, vi } from 'vitest';
import { ensureLocalMachineId, getLocalMachineIdSync } from './localMachineId';
import { enginePort } from './store/enginePort';

const { getLocalHostInfo } = vi.hoisted(() => ({ getLocalHostInfo: vi.fn() }));
vi.mock('./socket/localHost', () => ({ getLocalHostInfo }));

test('the store learns this machine from the first lookup that finds it', async () => {
  getLocalHostInfo.mockResolvedValueOnce(null).mockResolvedValueOnce({ machineId: 'here' });
  // The second call joins the running lookup, so its `waitMs` of 1 has no effect: the host is
  // asked with 2500.
  expect(await Promise.all([ensureLocalMachineId(), ensureLocalMachineId({ waitMs: 1 })])).toEqual([
    null,
    null,
  ]);
  expect(getLocalMachineIdSync()).toBeNull();
  enginePort.ensureLocalMachineId();
  expect(await ensureLocalMachineId()).toBe('here');
  expect(getLocalMachineIdSync()).toBe('here');
  expect(await ensureLocalMachineId()).toBe('here');
  expect(getLocalHostInfo.mock.calls).toEqual([[{ waitMs: 2500 }], [{ waitMs: 2500 }]]);
});
