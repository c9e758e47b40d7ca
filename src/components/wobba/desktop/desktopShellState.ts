/** How the sidebar of a wide window stands, and the user's wish to collapse it. */
import { usePathname } from 'expo-router';
import { STANDALONE_SETTINGS_PATHS } from '@/components/settings/settingsDestinations';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { effectiveSidebarMode } from '@/sync/settings/desktopSidebarSettings';
import { useLocalSetting, useLocalSettingMutable } from '@/sync/store/settingsHooks';
import { useWobbaDesktopChrome } from './desktopChromeStore';

export type WobbaDesktopShellState = {
  /** The window has the sidebar. */
  wobbaShell: boolean;
  /** Only the sidebar's icons show. */
  collapsed: boolean;
  /** The sidebar shows the settings instead of the personas. */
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

/** The user's wish; `useWobbaDesktopShellState` tells whether it can be met. */
export function useWobbaDesktopSidebarCollapsed(): [boolean, (collapsed: boolean) => void] {
  const [intent, setIntent] = useLocalSettingMutable('desktopSidebar');
  const setCollapsed = (collapsed: boolean) => setIntent({ ...intent, mode: collapsed ? 'rail' : 'auto' });
  return [intent.mode === 'rail', setCollapsed];
}

export function useSettingsSidebarShell(): boolean {
  return useIsTablet();
}

/** Some pages of the settings stand for themselves, beside the personas. */
export function isDesktopSettingsSidebarRoute(path: string): boolean {
  const route = path.replace(/[?#].*$/s, '').replace(/\/+$/, '');
  const isWithin = (root: string) => route === root || route.startsWith(`${root}/`);
  return isWithin('/settings') && !STANDALONE_SETTINGS_PATHS.some(isWithin);
}
