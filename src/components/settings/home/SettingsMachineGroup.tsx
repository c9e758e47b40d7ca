/** The user's computers in the settings home. Each is listed once, with its update and its earlier registrations. */
import { router } from 'expo-router';
import { Fragment } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { MachineHistoryItems, useExpandedHistory } from '@/components/machines/MachineHistoryItems';
import { MachineRow, RenameMachineButton } from '@/components/machines/MachineRow';
import { machineIcon } from '@/components/machines/machineIcon';
import { getVisibleSettingsMachines, groupMachineIdentities } from '@/components/machines/machineIdentity';
import { getMachineSubtitle, getMachineTitle } from '@/components/machines/machineTexts';
import { MachineUpdateItem } from '@/components/machines/update/MachineUpdateItem';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { useMachinePresence } from '@/hooks/useOutage';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { isLocalMachineTarget } from '@/sync/machines/localMachineTarget';
import { useAllMachines, useIsMachineOnline, useLocalMachineId } from '@/sync/store/machineHooks';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';

/**
 * These are text keys, not finished texts. The const assertion keeps them as literal types, so
 * they can be checked against the known keys.
 */
const RENAME_TEXTS = {
  title: 'i18nSettings.renameDevice',
  hint: 'i18nSettings.giveThisDeviceAnEasyToUseItsHostname',
  placeholder: 'i18nSettings.deviceName',
} as const;

/**
 * Merges the registrations of a computer into one identity: the primary one gets the full row and
 * the earlier ones follow it as history.
 */
export function SettingsMachineGroup({ signedIn }: { signedIn: boolean }) {
  const localMachineId = useLocalMachineId();
  const earlier = useExpandedHistory();
  // The list depends on whether the user is signed in and on which machine is this one. The hook
  // inside the argument runs at each render, as it must, because the early return comes only
  // afterwards.
  const machines = getVisibleSettingsMachines(useAllMachines(), signedIn, localMachineId);
  // An empty group would still show its title and footer, so nothing is drawn without machines. A
  // signed-out user sees the group only where a local daemon exists; signed in, one machine is
  // enough.
  if (machines.length === 0 || !(signedIn || hasLocalDaemon())) return null;
  // The primary's ID serves both as React key and as key of the expanded history, so each computer
  // opens and closes its history independently. Renaming is offered only to signed-in users.
  return (
    <ItemGroup
      title={t('settings.machines')}
      footer={t('i18nSettings.tapADeviceToManageScheduledTasksAndStorage')}
      testID="settings-machines"
    >
      {groupMachineIdentities(machines, localMachineId).map(({ primary, history }) => (
        <Fragment key={primary.id}>
          <HomeMachineRow machine={primary} localMachineId={localMachineId} canRename={signedIn} />
          <MachineHistoryItems history={history} {...earlier(primary.id)} onSelect={openMachine} />
        </Fragment>
      ))}
    </ItemGroup>
  );
}

/**
 * Draws one of two rows, depending on whether the machine's metadata is available. All hooks stand
 * above that branch, so their order stays the same when metadata arrives later.
 */
function HomeMachineRow({
  machine,
  localMachineId,
  canRename,
}: {
  machine: Machine;
  localMachineId: string | null;
  canRename: boolean;
}) {
  const { warning } = useUnistyles().theme.colors;
  const { id, metadata } = machine;
  const isLocal = isLocalMachineTarget(id, localMachineId);
  // Anything but true counts as not online. This value goes to the update row, while presence
  // decides the subtitle and the online mark of the machine's row, so the two may differ.
  const isReachable = useIsMachineOnline(id) === true;
  const presence = useMachinePresence(id);
  const subtitle = getMachineSubtitle(machine, { isLocal, presence });
  // Without metadata there is no platform to pick an icon from, so a lock in the warning colour
  // asks for the key. The row still opens the machine's page but offers neither renaming nor an
  // update.
  if (!metadata) {
    return (
      <Item
        title={t('i18nSettings.deviceKeyImportRequiredLabel')}
        subtitle={subtitle}
        icon={<RowIcon name="lock-closed-outline" color={warning} />}
        onPress={() => openMachine(id)}
        testID="settings-machine"
      />
    );
  }
  return (
    <>
      <MachineRow
        title={getMachineTitle(machine)}
        subtitle={subtitle}
        icon={machineIcon(metadata.platform, isLocal)}
        isOnline={presence === 'online'}
        buttons={
          canRename && (
            <RenameMachineButton machine={machine} texts={RENAME_TEXTS} testID="settings-machine-rename" />
          )
        }
        onPress={() => openMachine(id)}
        testID="settings-machine"
      />
      <MachineUpdateItem machineId={id} isLocal={isLocal} isOnline={isReachable} />
    </>
  );
}

function openMachine(machineId: string): void {
  // The ID is encoded to remain a single path segment: 'a/b' becomes 'a%2Fb' instead of adding a
  // level to the route.
  router.push(`/machine/${encodeURIComponent(machineId)}`);
}
