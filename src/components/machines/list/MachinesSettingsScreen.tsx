/*
 * Shows either the list of machines or the details of one, depending on the id in the route.
 * Selecting a row passes its id to detail.open. The id then comes back through the route hook, and
 * the store turns it into a machine. While the data is loading, a named machine that isn't there
 * yet gets a neutral notice instead of the list. The hooks all run before the first return, so
 * their order is the same in each case.
 */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { DetailBackBar } from '@/components/ui/page/PageTopBar';
import { isMacTauri } from '@/components/ui/window/hostWindow';
import { usePullToRefresh } from '@/hooks/usePullToRefresh';
import { useCloseOnce, useRouteDetail } from '@/hooks/useRouteDetail';
import { useMachine } from '@/sync/store/machineHooks';
import { useIsDataReady } from '@/sync/store/settingsHooks';
import { MachineDetailPanel } from '../detail/MachineDetailPanel';
import { getMachineTitle } from '../machineTexts';
import { refreshMachines } from '../refreshMachines';
import { MachineManagementPanel } from './MachineManagementPanel';

/** The list of machines, or the one that the address names. */
export function MachinesSettingsScreen() {
  const detail = useRouteDetail('machine');
  const machine = useMachine(detail.id);
  const isDataReady = useIsDataReady();
  // The condition requires loaded data. Without it, a page opened directly by its address would
  // count as missing before its machine had been read.
  const closeDetail = useCloseOnce(detail, isDataReady && !machine);
  const { refreshButton } = usePullToRefresh(refreshMachines);
  if (machine) {
    return (
      <View style={[styles.page, isMacTauri() && styles.translucent]} testID="screen-settings-machine-detail">
        <ContentColumn padded={false}>
          <DetailBackBar
            hasHeadingBelow
            title={getMachineTitle(machine)}
            onBack={closeDetail}
            right={refreshButton}
            safeTop={false}
            testID="settings-machine-detail-back"
          />
        </ContentColumn>
        <MachineDetailPanel machineId={machine.id} embedded onBack={closeDetail} />
      </View>
    );
  }
  // Reached only without a machine. With an id and unready data, it may still turn up, so the list
  // isn't shown yet.
  if (detail.id && !isDataReady) return <CenteredNotice />;
  return <MachineManagementPanel onSelect={detail.open} />;
}

/**
 * The second style is applied after the first, so its transparent background wins in the macOS
 * desktop window.
 */
const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  translucent: { backgroundColor: 'transparent' },
}));
