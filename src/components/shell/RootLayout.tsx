/** Starts the app and lays the providers, the shell and the global hosts around its screens. */
import { Slot, usePathname } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import {
  StandaloneInteractionContext,
  useStandaloneInteractionShell,
} from '@/attention/useStandaloneInteractionShell';
import { MessageSelectionHost } from '@/components/chat/selection/MessageSelectionHost';
import { ImagePreviewLayer } from '@/components/media/ImagePreviewLayer';
import { loadLaterIcons } from '@/components/ui/icons/iconShapes';
import { useAppLanguage } from '@/hooks/useAppLanguage';
import { usePreventBackspaceNavigation } from '@/hooks/usePreventBackspaceNavigation';
import { useTrackScreens } from '@/hooks/useTrackScreens';
import { hideSplash } from '@/platform/splash';
import { LanguageProvider, loadTexts } from '@/text';
import { followSystemAppearance } from '@/theme/themeStore';
import { noteRoute } from '@/track/nativeCrashCapture';
import { setCurrentRoute } from '@/utils/currentRoute';
import { firstScreen } from '@/utils/firstScreen';
import { AppProviders } from './AppProviders';
import { BootWaitingView } from './BootWaitingView';
import { installStartup } from './boot/installStartup';
import { useBootResult } from './boot/useBootResult';
import { useWindowAppearance } from './boot/useWindowAppearance';
import { GlobalHosts } from './GlobalHosts';
import { GlobalSyncs } from './GlobalSyncs';
import { HorizontalSafeAreaWrapper } from './HorizontalSafeAreaWrapper';
import { SidebarNavigator } from './SidebarNavigator';
import { WindowTitleBar } from './windowChrome/WindowTitleBar';

/** Lets the first screen be drawn beneath before the start-up screen goes. */
const SPLASH_DELAY_MS = 100;

installStartup();

export function RootLayout() {
  const path = usePathname();
  // While drawing, not in an effect: the effects of screens come first, and a crash comes before them all.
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
    void firstScreen().then(loadTheRest);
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
            <ImagePreviewLayer />
            {!isPane && <GlobalHosts startupFailure={result.failure} restart={restart} />}
          </AppProviders>
        </>
      ) : (
        <BootWaitingView />
      )}
      {/* Also while waiting: a window whose daemon never starts must still close. */}
      {!isPane && <WindowTitleBar />}
    </LanguageProvider>
  );
}

/** What the next screens and dialogs need. Those ask again for what can't be had now. */
function loadTheRest(): void {
  void loadLaterIcons();
  loadTexts('pages').catch(() => {});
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
    <View style={styles.bare}>
      <Slot />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  bare: { flex: 1, backgroundColor: theme.colors.surface },
}));
