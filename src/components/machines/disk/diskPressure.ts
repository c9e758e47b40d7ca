/** Reads how full the machines' disks are. */

import {
  DISK_LEVEL_RANK,
  type DiskLevel,
  type DiskPressure,
  readDiskPressure,
} from '@/sync/machines/diskPressure';
import { storage, useStorage } from '@/sync/store/storage';
import type { MachineSnapshot, StorageState } from '@/sync/store/types';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';
import { rememberEach } from '@/utils/remember';

const pressureIn = rememberEach((snapshot: MachineSnapshot) => readDiskPressure(snapshot.diskPressure));

type WorstDisk = { level: DiskLevel; machineId?: string };

function worstDiskIn({ machineSnapshots }: StorageState): WorstDisk {
  let worst: WorstDisk = { level: 'ok' };
  for (const [machineId, snapshot] of machineSnapshots) {
    const level = pressureIn(snapshot)?.level ?? 'ok';
    if (DISK_LEVEL_RANK[level] > DISK_LEVEL_RANK[worst.level]) worst = { level, machineId };
  }
  return worst;
}

export function useDiskPressure(machineId: string | null | undefined): DiskPressure | null {
  return useStorage((state) => {
    const snapshot = state.machineSnapshots.get(machineId ?? '');
    return snapshot ? pressureIn(snapshot) : null;
  });
}

export function useWorstDiskPressureLevel(): DiskLevel {
  return useStorage((state) => worstDiskIn(state).level);
}

/** The machine that has this level, unless all disks have enough space. */
export function machineWithWorstDisk(): string | undefined {
  return worstDiskIn(storage.getState()).machineId;
}

/** Disk sizes use decimal units. */
export function diskSize(bytes: number): string {
  return `${formatNumber(bytes / 1e9, 1)} GB`;
}

export function diskPressureTitle(level: DiskLevel): string {
  if (level === 'critical') return t('storage.diskPressureTitleCritical');
  return level === 'urgent' ? t('storage.diskPressureTitleUrgent') : t('storage.diskPressureTitleNotice');
}
