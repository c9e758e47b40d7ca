/** The providers around every screen and every global host. */
import { DarkTheme, DefaultTheme, type Theme, ThemeProvider } from 'expo-router';
import type { ReactNode } from 'react';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { useUnistyles } from 'react-native-unistyles';
import { AuthProvider } from '@/auth/AuthContext';
import { GestureRoot } from '@/components/ui/GestureRoot';
import { ContextMenuProvider } from '@/components/ui/menu/ContextMenuProvider';
import { isMacTauri } from '@/components/ui/window/hostWindow';
import { RealtimeProvider } from '@/components/voice/RealtimeProvider';
import { ModalProvider } from '@/modal';
import { KeyboardProvider } from '@/platform/softKeyboard';
import { AnalyticsProvider } from '@/track/analytics';
import type { BootResult } from './boot/useBootResult';
import { CommandPaletteProvider } from './commandPalette/CommandPaletteProvider';
import { StatusBarProvider } from './StatusBarProvider';

export function AppProviders({ boot, children }: { boot: BootResult; children: ReactNode }) {
  const { dark, colors } = useUnistyles().theme;
  return (
    <AnalyticsProvider>
      <SafeAreaProvider initialMetrics={initialWindowMetrics}>
        <KeyboardProvider>
          <GestureRoot>
            <AuthProvider initialCredentials={boot.credentials} initialLocalMode={boot.localMode}>
              <ThemeProvider value={navigationThemeFor(dark, colors.groupped.background)}>
                <StatusBarProvider />
                <ModalProvider>
                  <ContextMenuProvider>
                    <CommandPaletteProvider>
                      <RealtimeProvider>{children}</RealtimeProvider>
                    </CommandPaletteProvider>
                  </ContextMenuProvider>
                </ModalProvider>
              </ThemeProvider>
            </AuthProvider>
          </GestureRoot>
        </KeyboardProvider>
      </SafeAreaProvider>
    </AnalyticsProvider>
  );
}

function navigationThemeFor(dark: boolean, background: string): Theme {
  const base = dark ? DarkTheme : DefaultTheme;
  // On macOS the desktop window's own background shows through.
  return { ...base, colors: { ...base.colors, background: isMacTauri() ? 'transparent' : background } };
}
