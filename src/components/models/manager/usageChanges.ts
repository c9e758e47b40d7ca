import type { UsageRowKey } from '@/sync/models/usageRows';
import type { MachineAnswer } from '@/sync/ops/envelope';
import { machineSetDefaultImageBackend } from '@/sync/ops/generationBackends';
import {
  machineResetDefaultProfile,
  machineSetDefaultProfile,
  machineSetLightModel,
} from '@/sync/ops/profiles';

/** @param value from `pickValue`; null leaves the choice to the machine */
export function saveUsagePick(
  machineId: string,
  row: UsageRowKey,
  value: string | null,
): Promise<MachineAnswer> {
  switch (row) {
    case 'chat':
      return value === null
        ? machineResetDefaultProfile(machineId)
        : machineSetDefaultProfile(machineId, value);
    case 'light':
      return machineSetLightModel(machineId, value);
    case 'vision':
      return machineSetDefaultImageBackend(machineId, value, 'vision');
    case 'image':
      return machineSetDefaultImageBackend(machineId, value, 'imageGeneration');
    case 'video':
      return machineSetDefaultImageBackend(machineId, value, 'videoGeneration');
  }
}
