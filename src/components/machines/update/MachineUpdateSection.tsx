/** The section of a machine's page that checks for updates and shows their progress. */
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { Modal } from '@/modal';
import type { MachineUpdateState } from '@/sync/api/apiMachineUpdate';
import { t } from '@/text';
import { UpgradeRow } from './UpgradeRow';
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
  const { state, inFlight, checking, check, start } = update;
  if (isLocal || !state?.target) return null;

  const confirmAndStart = async (offered: MachineUpdateState) => {
    const isSure = await Modal.confirm(
      t('machine.upgradeConfirmTitle'),
      t('machine.upgradeConfirmMessage', versionsOf(offered)),
      { confirmText: t('machine.startUpgrade') },
    );
    if (isSure) await start(t('machine.upgradeDispatchFailed'));
  };
  const upgrade = () => {
    if (isOnline) void confirmAndStart(state);
    else Modal.alert(t('machine.upgradeOfflineTitle'), t('machine.upgradeOfflineMessage'));
  };
  const showCheckResult = (found: MachineUpdateState) => {
    if (found.updateBlocked) {
      Modal.alert(t('settings.checkUpdate'), t('updateBanner.desktopRemoteUpgradeBlocked'));
    } else if (found.updateAvailable) void confirmAndStart(found);
    else Modal.alert(t('settings.checkUpdate'), t('settings.alreadyLatest'));
  };
  const versions = t('machine.upgradeVersionSubtitle', versionsOf(state));
  const hint = state.updateAvailable ? versions : t('settings.checkUpdateSubtitle');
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
      <UpgradeRow
        state={state}
        update={update}
        title={inFlight ? t('machine.upgradingRemotely') : t('machine.upgradeToNewVersion')}
        versions={versions}
        icon="arrow-up-circle-outline"
        onPress={upgrade}
      />
    </ItemGroup>
  );
}

function versionsOf({ installedVersion, availableVersion }: MachineUpdateState) {
  const unknown = t('machine.unknownVersion');
  return { current: installedVersion || unknown, available: availableVersion || unknown };
}
