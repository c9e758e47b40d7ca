/** Starts the app and lays the providers around its screens. */
import { Slot } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { AuthProvider } from '@/auth/AuthContext';
import { installAuthPorts } from '@/auth/authPorts';
import { ToastHost } from '@/components/ui/toast/ToastHost';
import { ModalProvider } from '@/modal';
import { isCefPaneRoute } from '@/platform/paneBridge';
import { reloadApp } from '@/platform/reloadApp';
import { hideSplash, keepSplash } from '@/platform/splash';
import { bootstrapThemeSpec } from '@/theme/themeBootstrap';
import { followSystemAppearance, hydrateThemeStore } from '@/theme/themeStore';
import { BootWaitingView } from './BootWaitingView';
import { useBootResult } from './boot/useBootResult';
import { GestureRoot } from './GestureRoot';
import { StartupFailureNotice } from './StartupFailureNotice';
import { WindowTitleBar } from './windowChrome/WindowTitleBar';

/** Lets the first screen be drawn beneath before the start-up screen goes. */
const SPLASH_DELAY_MS = 100;

keepSplash();
installAuthPorts({ reloadApp });
hydrateThemeStore(bootstrapThemeSpec);

export function RootLayout() {
  const { result, restart } = useBootResult();

  useEffect(followSystemAppearance, []);

  useEffect(() => {
    if (!result) return;
    const timer = setTimeout(hideSplash, SPLASH_DELAY_MS);
    return () => clearTimeout(timer);
  }, [result]);

  if (!result) return <BootWaitingView />;

  return (
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <GestureRoot>
        <AuthProvider initialCredentials={result.credentials} initialLocalMode={result.localMode}>
          <StatusBar style="auto" />
          <ModalProvider>
            {result.failure !== null && <StartupFailureNotice detail={result.failure} retry={restart} />}
            <Slot />
            {!isCefPaneRoute() && <ToastHost />}
          </ModalProvider>
        </AuthProvider>
      </GestureRoot>
      {!isCefPaneRoute() && <WindowTitleBar />}
    </SafeAreaProvider>
  );
}
