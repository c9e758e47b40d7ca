/*
 * Stacks the machine bar, the home list, the voice status and the account bar into one navigation
 * column. The home mode decides which list fills the space left between the fixed bars.
 */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { VoiceAssistantStatusBar } from '@/components/voice/VoiceAssistantStatusBar';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { ui } from '@/theme/sizeTokens';
import { MainView } from './home/MainView';
import { AccountSettingsBar } from './sidebar/AccountSettingsBar';
import { MachineBar } from './sidebar/MachineSelector';
import { useMachineSwitchGoesHome } from './sidebar/useMachineSwitchGoesHome';
import { WobbaSidebar } from './sidebar/WobbaSidebar';

/** A tablet's sidebar, in its column or, with `forceExpanded`, in a drawer. Settings open beside it. */
export function SidebarView({ forceExpanded = false }: { forceExpanded?: boolean }) {
  // The column reaches the top and bottom of the screen, so it pads itself clear of the system
  // bars.
  const { top, bottom } = useSafeAreaInsets();
  const mode = useWobbaHomeMode();
  // Called here and not in a list, so it works in both home modes for as long as the sidebar is
  // mounted.
  useMachineSwitchGoesHome();
  return (
    <View role="navigation" style={[styles.sidebar, { paddingTop: top, paddingBottom: bottom }]}>
      {forceExpanded && <View style={styles.toggle} />}
      <MachineBar />
      <View style={styles.fill}>{mode === 'wobba' ? <WobbaSidebar /> : <MainView variant="sidebar" />}</View>
      <VoiceAssistantStatusBar variant="sidebar" />
      <AccountSettingsBar placement="sidebar" />
    </View>
  );
}

/**
 * The `toggle` height adds the top offset and the compact size of the button in
 * `SidebarDrawerToggle`. Change them together, or the button will cover the machine bar.
 */
const styles = StyleSheet.create((theme) => ({
  sidebar: {
    flex: 1,
    borderRightWidth: StyleSheet.hairlineWidth,
    borderRightColor: theme.colors.divider,
    backgroundColor: theme.colors.groupped.background,
  },
  fill: { flex: 1 },
  // The shell's toggle covers the drawer's corner.
  toggle: { height: ui.space[3] + ui.control.compact },
}));
