/** Offers an update of a machine, shows its progress, or explains why it isn't possible. */
import type { StyleProp, TextStyle, ViewStyle } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { Icon } from '@/components/ui/icons/Icon';
import { installBlockedReasonLabel } from '@/components/updates/updateNotice';
import { Modal } from '@/modal';
import type { MachineUpdateState } from '@/sync/api/apiMachineUpdate';
import { machineUpdateStatusLabel } from '@/sync/machines/machineUpdateOperation';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import type { useMachineUpdate } from './useMachineUpdate';

export type UpgradeRowProps = {
  state: MachineUpdateState;
  update: Pick<ReturnType<typeof useMachineUpdate>, 'inFlight' | 'starting' | 'start'>;
  isOnline: boolean;
  /** Whether to name the preview channel that the machine follows. */
  showsChannel?: boolean;
  iconSize?: number;
  style?: StyleProp<ViewStyle>;
  titleStyle?: StyleProp<TextStyle>;
  subtitleStyle?: StyleProp<TextStyle>;
};

export function UpgradeRow({
  state,
  update: { inFlight, starting, start },
  isOnline,
  showsChannel = false,
  iconSize = ui.space[6],
  ...look
}: UpgradeRowProps) {
  const { colors } = useUnistyles().theme;
  const { operation, updateAvailable, updateBlocked, candidateId } = state;
  const alertIcon = <Icon name="alert-circle-outline" size={iconSize} color={colors.warningCritical} />;
  if (updateBlocked && !inFlight) {
    return (
      <Item
        {...look}
        title={t('updateBanner.desktopRemoteUpgradeBlocked')}
        subtitle={installBlockedReasonLabel(updateBlocked)}
        icon={alertIcon}
      />
    );
  }

  const hasFailed = operation?.status === 'failed';
  const shownOperation = inFlight || hasFailed ? operation : undefined;
  if (!updateAvailable && !shownOperation) return null;
  const versions =
    showsChannel && candidateId
      ? t('machine.upgradeOnChannel', { ...upgradeVersions(state), channel: candidateId })
      : t('machine.upgradeVersionSubtitle', upgradeVersions(state));
  const upgrade = () => {
    if (isOnline) void confirmUpgrade(state, start);
    else Modal.alert(t('machine.upgradeOfflineTitle'), t('machine.upgradeOfflineMessage'));
  };
  return (
    <Item
      {...look}
      title={inFlight ? t('machine.upgradingRemotely') : t('machine.upgradeToNewVersion')}
      subtitle={shownOperation ? machineUpdateStatusLabel(shownOperation) : versions}
      icon={
        hasFailed ? (
          alertIcon
        ) : (
          <Icon name="arrow-up-circle-outline" size={iconSize} color={colors.textSecondary} />
        )
      }
      loading={starting || inFlight}
      showChevron={false}
      onPress={upgrade}
      testID="machine-update-start"
    />
  );
}

export async function confirmUpgrade(
  offered: MachineUpdateState,
  start: () => Promise<unknown>,
): Promise<void> {
  const isSure = await Modal.confirm(
    t('machine.upgradeConfirmTitle'),
    t('machine.upgradeConfirmMessage', upgradeVersions(offered)),
    { confirmText: t('machine.startUpgrade') },
  );
  if (isSure) await start();
}

export function upgradeVersions({ installedVersion, availableVersion }: MachineUpdateState) {
  const unknown = t('machine.unknownVersion');
  return { current: installedVersion || unknown, available: availableVersion || unknown };
}
