/** Gives each settings page its title in the stack's header, or none to those with a frame of their own. Today no sidebar frames them. */
import { Slot, Stack, usePathname } from 'expo-router';
import { createDrillDownHeader } from '@/components/shell/header/createHeader';
import { t } from '@/text';
import { findSettingsDestinationByPath } from './settingsDestinations';

export function SettingsLayout() {
  const destination = findSettingsDestinationByPath(usePathname());
  const title = destination?.meta?.title ?? t('settings.title');
  const headerShown = destination?.chrome !== 'standalone';
  return (
    <>
      <Stack.Screen options={{ title, headerShown, header: createDrillDownHeader }} />
      <Slot />
    </>
  );
}
