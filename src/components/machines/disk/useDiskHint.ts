/** Whether to show the warning about a machine's full disk, which the user can dismiss for a while. */
import { useEffect } from 'react';
import { type DiskHintDismissal, type DiskPressure, shouldShowDiskHint } from '@/sync/machines/diskPressure';
import { useLocalSetting } from '@/sync/store/settingsHooks';
import { storage } from '@/sync/store/storage';
import { useDiskPressure } from './diskPressure';

export function useDiskHint(machineId: string): { pressure: DiskPressure; dismiss: () => void } | null {
  // The compiler would memoise the time, and a dismissed warning would never return.
  'use no memo';
  const pressure = useDiskPressure(machineId);
  const dismissals = useLocalSetting('diskHintDismissals');
  const dismissal = Object.hasOwn(dismissals, machineId) ? dismissals[machineId] : undefined;

  const isOutlived = pressure?.level === 'ok' && dismissal !== undefined;
  useEffect(() => {
    if (isOutlived) storeDismissal(machineId, null);
  }, [isOutlived, machineId]);

  if (!pressure || !shouldShowDiskHint(pressure, dismissal, Date.now())) return null;
  return { pressure, dismiss: () => storeDismissal(machineId, { level: pressure.level, atMs: Date.now() }) };
}

function storeDismissal(machineId: string, dismissal: DiskHintDismissal | null): void {
  const { localSettings, applyLocalSettings } = storage.getState();
  const { [machineId]: _, ...others } = localSettings.diskHintDismissals;
  applyLocalSettings({ diskHintDismissals: dismissal ? { ...others, [machineId]: dismissal } : others });
}
