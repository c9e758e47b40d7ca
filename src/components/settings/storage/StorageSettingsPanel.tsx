/** Today it cleans nothing: it says so, and names the machine on which space is to be freed. */
import { useLocalSearchParams } from 'expo-router';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { useMachine, useMachineFilter } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { machineName } from '@/utils/machineName';

export function StorageSettingsScreen() {
  const routeMachineId = useLocalSearchParams<{ machineId?: string }>().machineId;
  const machine = useMachine(useMachineFilter({ routeMachineId }).machineId);
  return (
    <CenteredNotice
      icon="server-outline"
      hint={
        machine ? t('storage.cleanUpByHand', { name: machineName(machine) }) : t('wobbaUi.notAvailableYet')
      }
      testID="screen-settings-storage"
    />
  );
}
