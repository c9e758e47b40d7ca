import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { LAYOUT_HEADER_HEIGHT } from '@/components/ui/layout/computeLayout';
import { isFramelessTopBar } from '@/components/ui/window/hostWindow';
import { AccountSettingsBar } from '@/components/wobba/AccountSettingsBar';
import { DrawerMachineSwitch } from '@/components/wobba/MachineSelector';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { dragRegionProps } from '@/platform/desktopWindow';

/**
 * Around a home that has no conversation to show. A phone has no drawer then, so the account and the choice of machine
 * stand above it; a window without a title bar gets a strip to be moved by.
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
