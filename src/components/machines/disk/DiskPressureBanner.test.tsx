// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { storage } from '@/sync/store/storage';
import { drawHook } from '@/utils/drawHook.fixture';
import { DiskPressureBanner } from './DiskPressureBanner';
import { machineWithWorstDisk, useWorstDiskPressureLevel } from './diskPressure';

vi.mock('@/components/ui/onDemand', () => ({ onDemand: () => 'card' }));

const report = (machineId: string, level?: string) =>
  act(() => storage.getState().applyMachineSnapshot(machineId, { diskPressure: level && { level } }));

/** Returns the props of the card's last render. */
function drawBanner(props: Parameters<typeof DiskPressureBanner>[0]) {
  const { results } = drawHook(() => DiskPressureBanner(props));
  return () => results.at(-1)?.props;
}

beforeEach(() => act(() => storage.setState({ machineSnapshots: new Map() })));

test('a dismissed warning returns when the disk gets fuller, and is reset only when the disk has recovered', () => {
  const other = { level: 'urgent', atMs: 1 } as const;
  storage.getState().applyLocalSettings({ diskHintDismissals: { other } });
  const card = drawBanner({ machineId: 'a' });
  const dismissals = () => storage.getState().localSettings.diskHintDismissals;

  report('a', 'notice');
  act(() => card().onDismiss());
  expect(card()).toBeUndefined();
  report('a', 'urgent');
  expect(card().pressure.level).toBe('urgent');

  report('a');
  expect(dismissals().a?.level).toBe('notice');
  report('a', 'ok');
  expect(dismissals()).toEqual({ other });
});

test("the storage page is opened for the banner's machine", () => {
  const onOpenStorage = vi.fn();
  report('b', 'critical');
  drawBanner({ machineId: 'b', onOpenStorage })().onOpenStorage();
  expect(onOpenStorage).toHaveBeenCalledWith('b');
});

test('the worst level of all reporting machines is used', () => {
  const { results } = drawHook(useWorstDiskPressureLevel);
  report('a', 'melting');
  report('b', 'critical');
  report('c', 'notice');
  expect(results).toEqual(['ok', 'critical']);
  expect(machineWithWorstDisk()).toBe('b');
});
