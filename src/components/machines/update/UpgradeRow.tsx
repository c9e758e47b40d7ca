/** Offers an update of a machine, shows its progress, or explains why it isn't possible. */
import type { StyleProp, TextStyle, ViewStyle } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { installBlockedReasonLabel } from '@/components/updates/updateNotice';
import type { MachineUpdateState } from '@/sync/api/apiMachineUpdate';
import { machineUpdateStatusLabel } from '@/sync/machines/machineUpdateOperation';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import type { useMachineUpdate } from './useMachineUpdate';

export type UpgradeRowProps = {
  state: MachineUpdateState;
  update: Pick<ReturnType<typeof useMachineUpdate>, 'inFlight' | 'starting'>;
  title: string;
  /** Shown below the title while there is no progress or failure to tell. */
  versions: string;
  icon: IconName;
  iconSize?: number;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  titleStyle?: StyleProp<TextStyle>;
  subtitleStyle?: StyleProp<TextStyle>;
};

export function UpgradeRow({
  state: { operation, updateAvailable, updateBlocked },
  update: { inFlight, starting },
  title,
  versions,
  icon,
  iconSize = ui.space[6],
  onPress,
  ...look
}: UpgradeRowProps) {
  const { colors } = useUnistyles().theme;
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
  return (
    <Item
      {...look}
      title={title}
      subtitle={shownOperation ? machineUpdateStatusLabel(shownOperation) : versions}
      icon={hasFailed ? alertIcon : <Icon name={icon} size={iconSize} color={colors.textSecondary} />}
      loading={starting || inFlight}
      showChevron={false}
      onPress={onPress}
      testID="machine-update-start"
    />
  );
}
