/** The state of a wide window's sidebar, and the user's preference to collapse it. */
import { usePathname } from 'expo-router';
import { STANDALONE_SETTINGS_PATHS } from '@/components/navigation/settingsDestinations';
import { useSettingsSidebarShell } from '@/components/navigation/useSettingsSidebarShell';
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

/** Some settings pages keep the personas in the sidebar. */
export function isDesktopSettingsSidebarRoute(path: string): boolean {
  const route = path.replace(/[?#].*$/s, '').replace(/\/+$/, '');
  const isWithin = (root: string) => route === root || route.startsWith(`${root}/`);
  return isWithin('/settings') && !STANDALONE_SETTINGS_PATHS.some(isWithin);
}
