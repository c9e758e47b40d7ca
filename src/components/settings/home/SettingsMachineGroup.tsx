/** The user's computers in the settings home, each once, with its update and its earlier registrations. */
import { router } from 'expo-router';
import { Fragment } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { MachineHistoryItems } from '@/components/machines/MachineHistoryItems';
import { getVisibleSettingsMachines, groupMachineIdentities } from '@/components/machines/machineIdentity';
import { getMachineSubtitle, getMachineTitle } from '@/components/machines/machineTexts';
import { renameMachine } from '@/components/machines/renameMachine';
import { MachineUpdateItem } from '@/components/machines/update/MachineUpdateItem';
import { IconButton } from '@/components/ui/IconButton';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { useAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { isLocalMachineTarget } from '@/sync/machines/localMachineTarget';
import { useAllMachines, useIsMachineOnline, useLocalMachineId } from '@/sync/store/machineHooks';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { failureText } from '@/utils/errorText';

const RENAME_HIT_SLOP = 12;

export function SettingsMachineGroup({ signedIn }: { signedIn: boolean }) {
  const localMachineId = useLocalMachineId();
  const machines = getVisibleSettingsMachines(useAllMachines(), signedIn, localMachineId);
  if (machines.length === 0 || !(signedIn || hasLocalDaemon())) return null;
  return (
    <ItemGroup
      title={t('settings.machines')}
      footer={t('i18nSettings.tapADeviceToManageScheduledTasksAndStorage')}
      testID="settings-machines"
    >
      {groupMachineIdentities(machines, localMachineId).map(({ primary, history }) => (
        <Fragment key={primary.id}>
          <MachineRow machine={primary} localMachineId={localMachineId} canRename={signedIn} />
          <MachineHistoryItems history={history} onSelect={openMachine} />
        </Fragment>
      ))}
    </ItemGroup>
  );
}

function MachineRow({
  machine,
  localMachineId,
  canRename,
}: {
  machine: Machine;
  localMachineId: string | null;
  canRename: boolean;
}) {
  const { colors } = useUnistyles().theme;
  const { run, busy } = useAction();
  const { id, metadata } = machine;
  const isLocal = isLocalMachineTarget(id, localMachineId);
  const isOnline = useIsMachineOnline(id);
  const state = { isLocal, isReachable: isLocal || isOnline === true };
  if (!metadata) {
    return (
      <Item
        title={t('i18nSettings.deviceKeyImportRequiredLabel')}
        subtitle={getMachineSubtitle(machine, state)}
        icon={<Icon name="lock-closed-outline" size={ui.space[6]} color={colors.warning} />}
        onPress={() => openMachine(id)}
        testID="settings-machine"
      />
    );
  }

  const rename = () =>
    run(() => renameMachine(machine), {
      onFailure: (error) =>
        Modal.alert(t('common.error'), failureText(error, t('i18nSettings.couldNotRenameMachine'))),
    });
  return (
    <>
      <View style={styles.row}>
        <Item
          title={getMachineTitle(machine)}
          subtitle={getMachineSubtitle(machine, state)}
          icon={
            <Icon
              name={machineIcon(metadata.platform, isLocal)}
              size={ui.space[6]}
              color={state.isReachable ? colors.status.connected : colors.status.disconnected}
            />
          }
          showChevron={!canRename}
          onPress={() => openMachine(id)}
          style={styles.machine}
          testID="settings-machine"
        />
        {/* Beside the row and not in it: a button within a button can't be told apart by a screen reader. */}
        {canRename && (
          <IconButton
            icon="pencil-outline"
            label={t('i18nSettings.renameDevice')}
            color={colors.textSecondary}
            hitSlop={RENAME_HIT_SLOP}
            disabled={busy}
            onPress={() => void rename()}
            style={styles.rename}
            testID="settings-machine-rename"
          />
        )}
      </View>
      <MachineUpdateItem machineId={id} isLocal={isLocal} isOnline={state.isReachable} />
    </>
  );
}

function machineIcon(platform: string, isLocal: boolean): IconName {
  if (platform.startsWith('android')) return 'phone-portrait-outline';
  return isLocal ? 'desktop-outline' : 'cloud-outline';
}

function openMachine(machineId: string): void {
  router.push(`/machine/${encodeURIComponent(machineId)}`);
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  machine: { flex: 1 },
  rename: { marginRight: ui.space[3] },
});
