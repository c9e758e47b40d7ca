/*
 * Opens a settings page on top of the current one, or in its place with `replace`, so that Back
 * skips the page left.
 */
import { router } from 'expo-router';
import { type SettingsDestinationId, settingsHref } from './settingsDestinations';

export function navigateToSettings(
  id: SettingsDestinationId,
  { machineId, replace = false }: { machineId?: string | null; replace?: boolean } = {},
): void {
  const href = settingsHref(id, { machineId });
  if (replace) router.replace(href);
  else router.push(href);
}
