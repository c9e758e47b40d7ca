/** What screens read of how full the machines' disks are. */
import { useStorage } from '@/sync/store/storage';
import type { StorageState } from '@/sync/store/types';
import { t } from '@/text';
import { DISK_LEVEL_RANK, type DiskLevel, type DiskPressure, readDiskPressure } from '@/utils/diskPressure';
import { rememberEach } from '@/utils/remember';

const pressureIn = rememberEach((snapshot: Readonly<Record<string, unknown>>) =>
  readDiskPressure(snapshot.diskPressure),
);

const worstLevelIn = rememberEach((snapshots: StorageState['machineSnapshots']) => {
  let worst: DiskLevel = 'ok';
  for (const snapshot of snapshots.values()) {
    const level = pressureIn(snapshot)?.level ?? 'ok';
    if (DISK_LEVEL_RANK[level] > DISK_LEVEL_RANK[worst]) worst = level;
  }
  return worst;
});

export function useDiskPressure(machineId: string | null | undefined): DiskPressure | null {
  return useStorage((state) => {
    const snapshot = state.machineSnapshots.get(machineId ?? '');
    return snapshot ? pressureIn(snapshot) : null;
  });
}

export function useWorstDiskPressureLevel(): DiskLevel {
  return useStorage((state) => worstLevelIn(state.machineSnapshots));
}

export function diskPressureTitle(level: DiskLevel): string {
  if (level === 'critical') return t('storage.diskPressureTitleCritical');
  return level === 'urgent' ? t('storage.diskPressureTitleUrgent') : t('storage.diskPressureTitleNotice');
}
