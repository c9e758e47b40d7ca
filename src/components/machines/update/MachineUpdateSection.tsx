/** The section of a machine's page that checks for updates and shows their progress. */
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { Modal } from '@/modal';
import type { MachineUpdateState } from '@/sync/api/apiMachineUpdate';
import { t } from '@/text';
import { confirmUpgrade, UpgradeRow, upgradeVersions } from './UpgradeRow';
import { useMachineUpdate } from './useMachineUpdate';

export function MachineUpdateSection({
  machineId,
  isLocal,
  isOnline,
}: {
  machineId: string;
  /** The machine that the app runs on can't be updated from here. */
  isLocal: boolean;
  isOnline: boolean;
}) {
  const update = useMachineUpdate(machineId, !isLocal);
  const { state, checking, check, start } = update;
  if (isLocal || !state?.target) return null;

  const showCheckResult = (found: MachineUpdateState) => {
    if (found.updateBlocked) {
      Modal.alert(t('settings.checkUpdate'), t('updateBanner.desktopRemoteUpgradeBlocked'));
    } else if (found.updateAvailable) void confirmUpgrade(found, start);
    else Modal.alert(t('settings.checkUpdate'), t('settings.alreadyLatest'));
  };
  const hint = state.updateAvailable
    ? t('machine.upgradeVersionSubtitle', upgradeVersions(state))
    : t('settings.checkUpdateSubtitle');
  return (
    <ItemGroup title={t('machine.softwareUpdate')} testID="machine-update">
      <Item
        title={t('settings.checkUpdate')}
        subtitle={checking ? t('settings.checkUpdateChecking') : hint}
        icon={<RowIcon name="cloud-download-outline" />}
        loading={checking}
        showChevron={false}
        onPress={() => void check(showCheckResult)}
        testID="machine-update-check"
      />
      <UpgradeRow state={state} update={update} isOnline={isOnline} />
    </ItemGroup>
  );
}
