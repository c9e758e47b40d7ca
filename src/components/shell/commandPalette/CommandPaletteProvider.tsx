/**
 * Handles the command palette's shortcut. The palette is a separate bundle and reads the store only once it
 * is open.
 */
import { type ReactNode, useEffect } from 'react';
import { useGlobalKeyboard } from '@/hooks/useGlobalKeyboard';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { useLocalSetting } from '@/sync/store/settingsHooks';
import { errorText } from '@/utils/errorText';
import { frontendLog, isMacOS } from '@/utils/tauri';

export function CommandPaletteProvider({ children }: { children: ReactNode }) {
  const enabled = useLocalSetting('commandPaletteEnabled') && isDesktopWeb();
  useGlobalKeyboard(enabled ? toggleOnShortcut : null);
  // The bundle loads ahead of its use, so that what is typed right after the shortcut reaches the palette's
  // input.
  useEffect(() => {
    if (enabled) void loadPalette();
  }, [enabled]);
  return children;
}

function toggleOnShortcut(event: KeyboardEvent): void {
  const mod = isMacOS() ? event.metaKey : event.ctrlKey;
  if (!mod || event.shiftKey || event.altKey || event.key.toLowerCase() !== 'k') return;
  event.preventDefault();
  if (!event.repeat) void loadPalette().then((palette) => palette?.toggleCommandPalette());
}

function loadPalette() {
  return import('./toggleCommandPalette').catch((error) =>
    frontendLog(`[commandPalette] did not load: ${errorText(error)}`, 'warn'),
  );
}
