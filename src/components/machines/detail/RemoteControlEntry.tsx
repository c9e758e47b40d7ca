/** Opens the machine's screen, or explains why that isn't possible. */
import { openRemoteControl } from '@/components/remote/openRemoteControl';
import { remoteEntryReason, remoteEntryState } from '@/components/remote/remoteEntry';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { useMachineDaemonCapabilities } from '@/sync/store/machineHooks';
import { t } from '@/text';

export function RemoteControlEntry({
  machineId,
  platform,
  isReachable,
}: {
  machineId: string;
  platform: string;
  isReachable: boolean;
}) {
  const capabilities = useMachineDaemonCapabilities(machineId);
  const entry = remoteEntryState({ platform, online: isReachable, decryptionFailed: false, capabilities });
  if (entry.kind === 'hidden') return null;
  return (
    <ItemGroup>
      <Item
        title={t('remoteControl.entryTitle')}
        subtitle={remoteEntryReason(entry) ?? t('remoteControl.entrySubtitle')}
        icon={<RowIcon name="tv-outline" />}
        disabled={entry.kind !== 'available'}
        onPress={() => openRemoteControl(machineId)}
        testID="machine-remote-control"
      />
    </ItemGroup>
  );
}
