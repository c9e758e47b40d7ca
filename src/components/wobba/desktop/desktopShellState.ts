/** The state of a wide window's sidebar, and the user's preference to collapse it. */
import { usePathname } from 'expo-router';
import { Platform } from 'react-native';
import { useAuth } from '@/auth/AuthContext';
import { STANDALONE_SETTINGS_PATHS } from '@/components/navigation/settingsDestinations';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { effectiveSidebarMode } from '@/sync/settings/desktopSidebarSettings';
import { useLocalSetting, useLocalSettingMutable } from '@/sync/store/settingsHooks';
import { useWobbaDesktopChrome } from './desktopChromeStore';

export type WobbaDesktopShellState = {
  /** Whether the window has the sidebar. */
  wobbaShell: boolean;
  /** Whether only the icons of the sidebar are visible. */
  collapsed: boolean;
  /** Whether the sidebar shows the settings instead of the personas. */
  settingsRoute: boolean;
};

export function useWobbaDesktopShellState(): WobbaDesktopShellState {
  const path = usePathname();
  const intent = useLocalSetting('desktopSidebar');
  const wobbaLive = useWobbaDesktopChrome((state) => state.wobbaLive);
  const wobbaShell = useSettingsSidebarShell();
  const settingsRoute = wobbaShell && isDesktopSettingsSidebarRoute(path);
  return {
    wobbaShell,
    collapsed: effectiveSidebarMode(intent, { wobbaShell, wobbaLive, settingsRoute }) === 'rail',
    settingsRoute,
  };
}

/** The user's preference. `useWobbaDesktopShellState` returns whether it applies. */
export function useWobbaDesktopSidebarCollapsed(): [boolean, (collapsed: boolean) => void] {
  const [intent, setIntent] = useLocalSettingMutable('desktopSidebar');
  const setCollapsed = (collapsed: boolean) => setIntent({ ...intent, mode: collapsed ? 'rail' : 'auto' });
  return [intent.mode === 'rail', setCollapsed];
}

/**
 * Whether the sidebar can show the settings. A tablet's is simpler and can't. Without access the window has none, and the
 * few pages that open then need a header with a way back.
 */
export function useSettingsSidebarShell(): boolean {
  const { hasAppAccess } = useAuth();
  return useIsTablet() && hasAppAccess && Platform.OS === 'web';
}

/** Some settings pages keep the personas in the sidebar. */
export function isDesktopSettingsSidebarRoute(path: string): boolean {
  const route = path.replace(/[?#].*$/s, '').replace(/\/+$/, '');
  const isWithin = (root: string) => route === root || route.startsWith(`${root}/`);
  return isWithin('/settings') && !STANDALONE_SETTINGS_PATHS.some(isWithin);
}
