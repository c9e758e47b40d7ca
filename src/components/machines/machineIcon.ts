import type { IconName } from '@/components/ui/icons/Icon';

/** `remote` is the icon for a machine that is neither a phone nor this device. */
export function machineIcon(
  platform: string | undefined,
  isLocal: boolean,
  remote: IconName = 'cloud-outline',
): IconName {
  if (platform?.startsWith('android')) return 'phone-portrait-outline';
  return isLocal ? 'desktop-outline' : remote;
}
