import { Redirect } from 'expo-router';
import { useSettingsSidebarShell } from '@/components/wobba/desktop/desktopShellState';
import { settingsHref } from '../settingsDestinations';
import { SettingsView } from './SettingsView';

/** In a wide window, the sidebar lists the settings and their first page opens. */
export function SettingsIndexScreen() {
  return useSettingsSidebarShell() ? <Redirect href={settingsHref('general')} /> : <SettingsView />;
}
