/** Shown below a machine in a list if there is an update to offer or to follow. */
import { StyleSheet } from 'react-native-unistyles';
import { PRODUCT_NAME } from '@/config/branding';
import { Modal } from '@/modal';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { UpgradeRow } from './UpgradeRow';
import { useMachineUpdate } from './useMachineUpdate';

/** Aligns the text with that of the machine's row. */
const INSET = 56;

export function MachineUpdateItem({
  machineId,
  isLocal,
  isOnline,
}: {
  machineId: string;
  isLocal: boolean;
  isOnline: boolean;
}) {
  const update = useMachineUpdate(machineId, !isLocal);
  const { state, inFlight, start } = update;
  if (isLocal || !state?.target) return null;
  if (!state.updateAvailable && !inFlight && state.operation?.status !== 'failed') return null;

  const versions = {
    current: state.installedVersion || t('i18nSettings.unknown'),
    latest: state.availableVersion || t('i18nSettings.unknown'),
  };
  const channel = state.candidateId ? t('i18nSettings.candidateChannel', { channel: state.candidateId }) : '';
  const upgrade = async () => {
    if (!isOnline) {
      Modal.alert(
        t('i18nSettings.cannotUpgrade'),
        t('i18nSettings.theTargetDeviceIsOfflineAgainAfterItReconnects'),
      );
      return;
    }
    const isSure = await Modal.confirm(
      t('i18nSettings.remoteUnattendedUpgrade'),
      t('i18nSettings.upgradeConfirm', versions) +
        t('i18nSettings.restartWarning', { product: PRODUCT_NAME }),
      { confirmText: t('i18nSettings.startUpgrade') },
    );
    if (isSure) await start(t('i18nSettings.couldNotDispatchUpgrade'));
  };
  return (
    <UpgradeRow
      state={state}
      update={update}
      title={inFlight ? t('i18nSettings.upgradingRemotely') : t('i18nSettings.upgradeToNewVersion')}
      versions={t('i18nSettings.upgradeVersion', versions) + channel}
      icon="cloud-download-outline"
      iconSize={ui.space[5]}
      onPress={() => void upgrade()}
      style={styles.row}
      titleStyle={styles.title}
      subtitleStyle={ui.type.label}
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { minHeight: ui.control.large, paddingLeft: INSET, paddingVertical: ui.space[2] },
  title: { color: theme.colors.textSecondary },
}));
