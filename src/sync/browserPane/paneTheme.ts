/** The app's colours for the parts of the pane that the desktop host draws. */
import { windowStorage } from '@/platform/windowStorage';
import type { Theme } from '@/theme/themeTypes';
import { isTauri } from '@/utils/tauri';
import { PANE_STORAGE_KEYS } from '../settings/windowRecords';
import { type CefPaneTheme, paneHost } from './paneHost';
import { getCefBrowserPaneState } from './paneStore';

export function cefThemeFromAppTheme({ dark, colors }: Theme): CefPaneTheme {
  return {
    dark,
    background: colors.groupped.background,
    chromeBackground: colors.header.background,
    toolbarBackground: colors.surfaceHigh,
    surface: colors.surface,
    surfaceHigh: colors.surfaceHigh,
    surfaceHighest: colors.surfaceHighest,
    text: colors.text,
    textSecondary: colors.textSecondary,
    divider: colors.divider,
  };
}

/** A pane that is made later gets the theme then. */
export async function syncCefBrowserPaneTheme(theme: Theme): Promise<void> {
  const paneTheme = cefThemeFromAppTheme(theme);
  windowStorage.write(PANE_STORAGE_KEYS.theme, JSON.stringify(paneTheme));
  if (isTauri() && getCefBrowserPaneState().open) await paneHost.setTheme(paneTheme).catch(() => {});
}
