/** The sidebar of a wide window. Today it is one column, without an icon rail. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { HomeHeader } from '@/components/shell/home/HomeHeader';
import { WobbaUpdateNotice } from '@/components/shell/updates/WobbaUpdateNotice';
import { isMacTauri } from '@/components/ui/window/hostWindow';
import { dragRegionProps } from '@/platform/desktopWindow';
import { ui } from '@/theme/sizeTokens';
import { AccountSettingsBar } from '../AccountSettingsBar';
import { MachineSelector } from '../MachineSelector';

export function WobbaDesktopSidebar({ children }: { children: ReactNode }) {
  return (
    <>
      {isMacTauri() && <View style={styles.windowButtons} {...dragRegionProps()} />}
      <HomeHeader />
      <View style={styles.machine}>
        <MachineSelector />
      </View>
      <View style={styles.panel}>{children}</View>
      <WobbaUpdateNotice />
      <AccountSettingsBar placement="sidebar" />
    </>
  );
}

const styles = StyleSheet.create({
  windowButtons: { height: ui.space[8] },
  machine: { paddingHorizontal: ui.space[2] },
  panel: { flex: 1 },
});
