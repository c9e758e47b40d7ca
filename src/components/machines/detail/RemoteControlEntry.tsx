/** The way to the machine's screen, or why there is none. */
import { router } from 'expo-router';
import { remoteEntryReason, remoteEntryState, remoteRoute } from '@/components/remote/remoteEntry';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { useStorage } from '@/sync/store/storage';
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
  const capabilities = useStorage((state) => state.daemonInfoByMachine.get(machineId)?.capabilities ?? null);
  const entry = remoteEntryState({ platform, online: isReachable, decryptionFailed: false, capabilities });
  if (entry.kind === 'hidden') return null;
  return (
    <ItemGroup>
      <Item
        title={t('remoteControl.entryTitle')}
        subtitle={remoteEntryReason(entry) ?? t('remoteControl.entrySubtitle')}
        icon={<RowIcon name="tv-outline" />}
        disabled={entry.kind !== 'available'}
        onPress={() => router.push(remoteRoute(machineId))}
        testID="machine-remote-control"
      />
    </ItemGroup>
  );
}
