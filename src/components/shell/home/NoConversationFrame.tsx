import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { LAYOUT_HEADER_HEIGHT } from '@/components/ui/layout/computeLayout';
import { isFramelessTopBar } from '@/components/ui/window/hostWindow';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { dragRegionProps } from '@/platform/desktopWindow';
import { AccountSettingsBar } from '../sidebar/AccountSettingsBar';
import { DrawerMachineSwitch } from '../sidebar/MachineSelector';

/**
 * The frame of a home without a conversation. A phone has no drawer then, so the account and the machine
 * picker are shown at the top. A window without a title bar gets a strip by which it can be dragged.
 */
export function NoConversationFrame({ children }: { children: ReactNode }) {
  const split = useIsTablet();
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.frame, !split && { paddingTop: top }]}>
      {!split && (
        <>
          <AccountSettingsBar />
          <DrawerMachineSwitch />
        </>
      )}
      {isFramelessTopBar() && <View style={styles.dragStrip} {...dragRegionProps()} />}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  dragStrip: { height: LAYOUT_HEADER_HEIGHT },
});
