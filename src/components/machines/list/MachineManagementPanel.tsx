/** All machines of the account. Without an account, it lists those that this device knows. */
import { Fragment, memo, useEffect } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { PRODUCT_NAME } from '@/config/branding';
import { useMachinePresence } from '@/hooks/useOutage';
import { isLocalMachineTarget } from '@/sync/machines/localMachineTarget';
import { enginePort } from '@/sync/store/enginePort';
import { useAllMachines, useIsMachineOnline, useLocalMachineId } from '@/sync/store/machineHooks';
import { useIsDataReady } from '@/sync/store/settingsHooks';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { MachineHistoryItems, useExpandedHistory } from '../MachineHistoryItems';
import { MachineRow, RenameMachineButton } from '../MachineRow';
import { machineIcon } from '../machineIcon';
import { getMachineTitle } from '../machineTexts';
import { useAddDevice } from '../scan/useAddDevice';
import { MachineUpdateItem } from '../update/MachineUpdateItem';
import { useMachineRefresh } from '../useMachineRefresh';
import { machineListGroups, machineListSubtitle } from './machineListRules';
import { RemoteControlRowButton } from './RemoteControlRowButton';

/**
 * These are keys, not finished texts. The constant lives outside the components so that each row
 * passes on the same object.
 */
const RENAME_TEXTS = {
  title: 'i18nSettings.renameMachine',
  hint: 'i18nSettings.giveThisMachineAnEasyToUseItsHostname',
  placeholder: 'i18nSettings.machineName',
} as const;

/**
 * Combines the stored machines into groups of one primary entry and its history, and draws a row
 * for each primary with its earlier entries below it. Selecting either kind goes through onSelect,
 * so the parent decides what opens.
 */
export function MachineManagementPanel({ onSelect }: { onSelect: (machineId: string) => void }) {
  const { isAuthenticated } = useAuth();
  const localMachineId = useLocalMachineId();
  // False until the stored data has loaded. Without this check, the list would claim that there
  // are no machines while they are still being read.
  const isKnown = useIsDataReady();
  const groups = machineListGroups(useAllMachines(), localMachineId);
  // Counts groups, not records: one machine with two earlier entries counts as 1. It stays
  // undefined until the data is ready, so the footer doesn't show a passing 0.
  const count = isKnown ? t('i18nSettings.machinesCount', { count: groups.length }) : undefined;
  // Called with the id of a group's primary machine, it returns the props that control that
  // group's history.
  const earlier = useExpandedHistory();
  // The hook supplies both the function that opens the dialog and the view, which has to be
  // rendered below for the dialog to appear.
  const addDevice = useAddDevice();
  // If this fails, the list stays as it is.
  const { refreshing, refresh } = useMachineRefresh(() => {});
  // Runs once after mounting. The rules for grouping and the rows both need the local id to
  // recognise this device, and they cope with null until it is there.
  useEffect(() => enginePort.ensureLocalMachineId(), []);
  // The first group has three states, tested in this order: a single progress row during a refresh
  // or before the data is ready, a hint if there are no groups, or the rows. A refresh therefore
  // replaces the rows for its duration, and its button is disabled meanwhile. Adding a device is
  // offered only with an account.
  return (
    <ItemList testID="screen-settings-machines">
      <ItemGroup
        title={t('i18nSettings.allMachinesOnThisAccount')}
        footer={isAuthenticated ? count : t('i18nSettings.localModeShowsOnlyMachinesMachinesOnYourAccount')}
      >
        {refreshing || !isKnown ? (
          <Item title={t('i18nSettings.refreshingMachines')} icon={<ActivityIndicator size="small" />} />
        ) : groups.length === 0 ? (
          <Item
            title={t('i18nSettings.noMachines')}
            subtitle={t('i18nSettings.machinesStart', { product: PRODUCT_NAME })}
            icon={<RowIcon name="desktop-outline" />}
          />
        ) : (
          groups.map(({ primary, history }) => (
            <Fragment key={primary.id}>
              <MachineListRow machine={primary} localMachineId={localMachineId} onSelect={onSelect} />
              <MachineHistoryItems history={history} {...earlier(primary.id)} onSelect={onSelect} />
            </Fragment>
          ))
        )}
      </ItemGroup>
      <ItemGroup>
        {isAuthenticated && (
          <Item
            title={t('settings.addDevice')}
            icon={<RowIcon name="add-outline" />}
            showChevron={false}
            onPress={addDevice.open}
            testID="machines-add"
          />
        )}
        <Item
          title={t('i18nSettings.refreshMachines')}
          icon={<RowIcon name="refresh-outline" />}
          showChevron={false}
          disabled={refreshing}
          onPress={refresh}
          testID="machines-refresh"
        />
      </ItemGroup>
      {addDevice.view}
    </ItemList>
  );
}

/** Memoised, because each heartbeat of any machine renders the list. */
const MachineListRow = memo(function MachineListRow({
  machine,
  localMachineId,
  onSelect,
}: {
  machine: Machine;
  localMachineId: string | null;
  /**
   * Must keep its identity between renders. A new function each time would defeat the memoisation
   * and render each row with the list.
   */
  onSelect: (machineId: string) => void;
}) {
  // The metadata may be missing. The row then still appears and can be pressed, but without its
  // two buttons, and the icon is chosen without a platform.
  const { id, metadata } = machine;
  const isLocal = isLocalMachineTarget(id, localMachineId);
  // Only a definite true counts. An unknown state is treated as unreachable.
  const isReachable = useIsMachineOnline(id) === true;
  // Kept apart from isReachable: this value drives the subtitle and the online mark, while
  // isReachable decides what the remote control button and the update row offer.
  const presence = useMachinePresence(id);
  return (
    <>
      <MachineRow
        title={getMachineTitle(machine)}
        subtitle={machineListSubtitle(machine, localMachineId, presence)}
        icon={machineIcon(metadata?.platform, isLocal, 'server-outline')}
        isOnline={presence === 'online'}
        buttons={
          metadata && (
            <>
              <RemoteControlRowButton machine={machine} isReachable={isReachable} />
              <RenameMachineButton machine={machine} texts={RENAME_TEXTS} testID={`machine-rename-${id}`} />
            </>
          )
        }
        onPress={() => onSelect(id)}
        testID={`settings-machine-row-${id}`}
      />
      <MachineUpdateItem machineId={id} isLocal={isLocal} isOnline={isReachable} />
    </>
  );
});
