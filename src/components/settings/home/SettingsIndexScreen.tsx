import { Redirect } from 'expo-router';
import { settingsHref } from '@/components/navigation/settingsDestinations';
import { useSettingsSidebarShell } from '@/components/navigation/useSettingsSidebarShell';
import { SettingsView } from './SettingsView';

/** In a wide window, the sidebar lists the settings and their first page opens. */
export function SettingsIndexScreen() {
  return useSettingsSidebarShell() ? <Redirect href={settingsHref('general')} /> : <SettingsView />;
}
