/** Keeps a macOS window's own background, which shows through the app, as dark or light as the theme. */
import { useEffect } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { isMacTauri } from '@/components/ui/window/hostWindow';
import { hostCommand } from '@/platform/desktopHostCommands';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { createWindowAppearanceSync } from './windowAppearanceSync';

const requestDark = createWindowAppearanceSync((dark: boolean) =>
  hostCommand('sync_main_window_appearance', { dark }),
);

export function useWindowAppearance(isMainWindow: boolean): void {
  const { dark } = useUnistyles().theme;
  useEffect(() => {
    if (!isMainWindow || !isMacTauri()) return;
    requestDark(dark).catch((error) =>
      frontendLog(`[appearance] native material sync failed: ${errorText(error)}`, 'warn'),
    );
  }, [dark, isMainWindow]);
}
