import { Redirect } from 'expo-router';
import { useSettingsSidebarShell } from '@/components/wobba/desktop/desktopShellState';
import { settingsHref } from '../settingsDestinations';
import { SettingsView } from './SettingsView';

/** A wide window has the list of the settings in its sidebar, and shows their first page. */
export function SettingsIndexScreen() {
  return useSettingsSidebarShell() ? <Redirect href={settingsHref('general')} /> : <SettingsView />;
}
