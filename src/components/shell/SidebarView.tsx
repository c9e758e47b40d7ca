import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { forgetPageBeforeSettings, useNotePages } from '@/components/settings/pageBeforeSettings';
import { isMacTauri } from '@/components/ui/window/hostWindow';
import { VoiceAssistantStatusBar } from '@/components/voice/VoiceAssistantStatusBar';
import { useThemeStore } from '@/theme/themeStore';
import { MainView } from './home/MainView';
import { useMachineSwitchGoesHome } from './sidebar/useMachineSwitchGoesHome';
import { WobbaDesktopSidebar } from './sidebar/WobbaDesktopSidebar';

/** The sidebar's content, shown in its column or in a drawer. */
export function SidebarView({ forceExpanded = false }: { forceExpanded?: boolean }) {
  const { top, bottom } = useSafeAreaInsets();
  const isTranslucent = useThemeStore(({ spec, draft }) => (draft ?? spec)?.translucentSidebar !== false);
  useMachineSwitchGoesHome(forgetPageBeforeSettings);
  useNotePages();
  return (
    <View
      role="navigation"
      style={[
        styles.sidebar,
        !(isMacTauri() && isTranslucent) && styles.opaque,
        { paddingTop: top, paddingBottom: bottom },
      ]}
    >
      <WobbaDesktopSidebar settingsPanel={<MainView variant="sidebar" />} forceExpanded={forceExpanded} />
      <VoiceAssistantStatusBar variant="sidebar" />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  sidebar: { flex: 1, borderRightWidth: StyleSheet.hairlineWidth, borderRightColor: theme.colors.divider },
  // On macOS the desktop window's own background shows through, unless the theme turns that off.
  opaque: { backgroundColor: theme.colors.groupped.background },
}));
