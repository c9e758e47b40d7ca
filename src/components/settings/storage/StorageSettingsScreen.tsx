/** Shows and frees disk space: the cache of this device, and the disk of a computer that runs the daemon. */

import { useLocalSearchParams } from 'expo-router';
import { useDiskPressure } from '@/components/machines/disk/diskPressure';
import { OnceMachinesKnown } from '@/components/machines/OnceMachinesKnown';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { usePageMachine } from '@/hooks/usePageMachine';
import type { RpcTarget } from '@/rpc/client';
import { storageNeedsAttention } from '@/sync/machines/diskPressure';
import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import { useLocalMachineId, useMachine } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { deviceCacheSupported } from '@/utils/deviceCache';
import { DeviceCacheSection } from './DeviceCacheSection';
import { CleanupCards, LegacyCard, StoragePressureCard } from './MachineStorageCards';
import { StorageButton, StorageColumn, StorageHeading } from './StorageParts';
import { useMachineStorage, useStorageTarget } from './useMachineStorage';

export function StorageSettingsScreen() {
  const routeMachineId = useLocalSearchParams<{ machineId?: string }>().machineId;
  const machineId = usePageMachine(routeMachineId);
  const localMachineId = useLocalMachineId();
  const machine = useMachine(machineId);
  const pressure = useDiskPressure(machineId ?? localMachineId);
  const target = useStorageTarget(machineId);
  const hasDeviceCache = deviceCacheSupported();
  const hasOthers = useStorage(({ machines }) => machines.size > 1);
  return (
    <ItemList testID="screen-settings-storage">
      {hasDeviceCache && <DeviceCacheSection />}
      {(hasDeviceCache || hasOthers) && target && machineId && (
        <StorageHeading>
          {t('storage.machineSectionTitle', { name: getMachineDisplayName(machine ?? { id: machineId }) })}
        </StorageHeading>
      )}
      {!target && (
        <OnceMachinesKnown>
          <ItemGroup testID="storage-no-target">
            <Item title={t('storage.screenTitle')} subtitle={t('storage.noComputer')} />
          </ItemGroup>
        </OnceMachinesKnown>
      )}
      {storageNeedsAttention(pressure) && <StoragePressureCard {...pressure} />}
      {target && <StorageSettingsPanel target={target} />}
    </ItemList>
  );
}

/** Shows the disk of one computer. */
function StorageSettingsPanel({ target }: { target: RpcTarget }) {
  const { cleanup, legacy, busy, reload, clean, reclaim } = useMachineStorage(target);
  const { data: preview, error } = cleanup;
  // If the old copies couldn't be checked, the page doesn't mention them.
  const copies = legacy.error ? undefined : legacy.data;
  return (
    <>
      {busy && !preview && <ActivityIndicator size="small" />}
      {error && !busy && (
        <StorageColumn>
          <LoadErrorState error={error} variant="banner" onRetry={reload} />
        </StorageColumn>
      )}
      {preview && (
        <>
          <CleanupCards preview={preview} />
          <StorageButton
            label={t('storage.previewThenClean')}
            busy={busy}
            onPress={() => void clean(preview)}
            testID="storage-clean-button"
          />
        </>
      )}
      {copies && copies.totalBytes > 0 && (
        <>
          <LegacyCard preview={copies} />
          <StorageButton
            label={t('storage.legacyAction')}
            busy={busy || legacy.loading}
            disabled={copies.reclaimableBytes === 0}
            onPress={() => void reclaim(copies)}
            testID="storage-legacy-reclaim-button"
          />
        </>
      )}
    </>
  );
}
