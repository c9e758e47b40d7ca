/** Gives each settings page its title in the stack's header. Today no sidebar frames them. */
import { Slot, Stack, usePathname } from 'expo-router';
import { createDrillDownHeader } from '@/components/shell/header/createHeader';
import { t } from '@/text';
import { findSettingsDestinationByPath } from './settingsDestinations';

export function SettingsLayout() {
  const title = findSettingsDestinationByPath(usePathname())?.meta?.title ?? t('settings.title');
  return (
    <>
      <Stack.Screen options={{ title, header: createDrillDownHeader }} />
      <Slot />
    </>
  );
}
