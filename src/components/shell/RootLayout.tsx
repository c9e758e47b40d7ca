/** Starts the app, and renders the providers, the shell and the global hosts around its screens. */
import { Slot, usePathname } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import {
  StandaloneInteractionContext,
  useStandaloneInteractionShell,
} from '@/attention/useStandaloneInteractionShell';
import { MessageSelectionHost } from '@/components/chat/selection/MessageSelectionHost';
import { ImagePreviewHost } from '@/components/media/ImagePreviewHost';
import { loadLaterIcons } from '@/components/ui/icons/iconShapes';
import { useAppLanguage } from '@/hooks/useAppLanguage';
import { usePreventBackspaceNavigation } from '@/hooks/usePreventBackspaceNavigation';
import { useTrackScreens } from '@/hooks/useTrackScreens';
import { hideSplash } from '@/platform/splash';
import { LanguageProvider } from '@/text';
import { followSystemAppearance } from '@/theme/themeStore';
import { noteRoute } from '@/track/nativeCrashCapture';
import { setCurrentRoute } from '@/utils/currentRoute';
import { firstScreen } from '@/utils/firstScreen';
import { AppProviders } from './AppProviders';
import { BootWaitingView } from './BootWaitingView';
import { restartOnHistoryMove } from './boot/earlyHistoryMove';
import { installStartup } from './boot/installStartup';
import { useBootResult } from './boot/useBootResult';
import { useWindowAppearance } from './boot/useWindowAppearance';
import { EndOfAccess } from './EndOfAccess';
import { GlobalHosts } from './GlobalHosts';
import { GlobalSyncs } from './GlobalSyncs';
import { HorizontalSafeAreaWrapper } from './HorizontalSafeAreaWrapper';
import { SidebarNavigator } from './SidebarNavigator';
import '@/components/updates/newerVersion';
import { WindowTitleBar } from './windowChrome/WindowTitleBar';

/** Gives the first screen time to render before the start-up screen disappears. */
const SPLASH_DELAY_MS = 100;

installStartup();
const letRouterFollowHistory = restartOnHistoryMove();

export function RootLayout() {
  const path = usePathname();
  // This runs during the render, because an effect would come after the effects of the screens, and too late
  // for a crash.
  noteRoute(path);
  setCurrentRoute(path);
  const isPane = path.startsWith('/pane/');
  const isStandalone = useStandaloneInteractionShell(path);
  const { result, restart } = useBootResult();

  useAppLanguage();
  useTrackScreens();
  usePreventBackspaceNavigation();
  useWindowAppearance(!isPane);
  useEffect(followSystemAppearance, []);

  useEffect(() => {
    if (!result) return;
    letRouterFollowHistory();
    // If this fails, the next screens load them.
    void firstScreen().then(loadLaterIcons);
    const timer = setTimeout(hideSplash, SPLASH_DELAY_MS);
    return () => clearTimeout(timer);
  }, [result]);

  return (
    <LanguageProvider>
      {result ? (
        <>
          <GlobalSyncs isPane={isPane} />
          <AppProviders boot={result}>
            <MessageSelectionHost>
              <StandaloneInteractionContext value={isStandalone}>
                {isPane || isStandalone ? <BareShell /> : <FullShell />}
              </StandaloneInteractionContext>
            </MessageSelectionHost>
            <ImagePreviewHost />
            <EndOfAccess />
            {!isPane && <GlobalHosts startupFailure={result.failure} restart={restart} />}
          </AppProviders>
        </>
      ) : (
        <BootWaitingView />
      )}
      {/* This is also rendered while the app waits: a window whose daemon never starts must be closable. */}
      {!isPane && <WindowTitleBar />}
    </LanguageProvider>
  );
}

function FullShell() {
  return (
    <HorizontalSafeAreaWrapper>
      <SidebarNavigator />
    </HorizontalSafeAreaWrapper>
  );
}

function BareShell() {
  return (
    <View role="main" style={styles.bare}>
      <Slot />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  bare: { flex: 1, backgroundColor: theme.colors.surface },
}));
