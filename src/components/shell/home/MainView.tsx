import { usePathname } from 'expo-router';
import { memo, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { onDemand } from '@/components/ui/onDemand';
import { VoiceAssistantStatusBar } from '@/components/voice/VoiceAssistantStatusBar';
import { useWobbaDesktopShellState } from '@/components/wobba/desktop/desktopShellState';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { NoConversationFrame } from './NoConversationFrame';
import { PendingMachine } from './PendingHome';

/**
 * With "sidebar", the content of the sidebar. With "phone", the home of a user without a machine that offers
 * personas.
 */
export const MainView = memo(function MainView({ variant }: { variant: 'sidebar' | 'phone' }) {
  return variant === 'sidebar' ? <SidebarContent /> : <PhoneContent />;
});

function PhoneContent() {
  // In a split window, the sidebar shows this bar.
  const split = useIsTablet();
  return (
    <NoConversationFrame>
      {!split && <VoiceAssistantStatusBar />}
      <NoMachineOnboarding />
    </NoConversationFrame>
  );
}

/** The personas have a panel of their own. Once shown, the settings stay mounted for the next visit. */
function SidebarContent() {
  const mode = useWobbaHomeMode();
  const { settingsRoute } = useWobbaDesktopShellState();
  // The home shows the whole card instead.
  const isAtHome = usePathname() === '/';
  const [hasSettings, setHasSettings] = useState(settingsRoute);
  if (settingsRoute && !hasSettings) setHasSettings(true);
  return (
    <>
      <View style={[styles.layer, settingsRoute && styles.away]}>
        {mode === 'pending' && <PendingMachine />}
        {mode === 'legacy' && !isAtHome && <OutdatedMachineLine />}
      </View>
      {hasSettings && (
        <View style={[styles.layer, !settingsRoute && styles.away]}>
          <SettingsSidebarNav />
        </View>
      )}
    </>
  );
}

const NoMachineOnboarding = onDemand(() =>
  import('@/components/machines/readiness/NoMachineOnboarding').then((module) => module.NoMachineOnboarding),
);

const OutdatedMachineLine = onDemand(() =>
  import('@/components/machines/readiness/NoMachineOnboarding').then((module) => module.OutdatedMachineLine),
);

const SettingsSidebarNav = onDemand(() =>
  import('@/components/settings/sidebar/SettingsSidebarNav').then((module) => module.SettingsSidebarNav),
);

const styles = StyleSheet.create({
  layer: { flex: 1 },
  away: { display: 'none' },
});
