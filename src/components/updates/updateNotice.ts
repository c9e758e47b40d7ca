/** Decides which update is announced, and with which texts. */
import { t } from '@/text';

export type UpdateNotice = { kind: 'desktop'; version: string | null } | { kind: 'ota' } | { kind: 'none' };

/** A mandatory update is not announced, since it blocks the app by itself. */
export function resolveUpdateNotice({
  desktop,
  ota,
}: {
  desktop: { available: boolean; version?: string | null };
  ota: { updateAvailable: boolean; mandatory: boolean };
}): UpdateNotice {
  if (desktop.available) return { kind: 'desktop', version: desktop.version ?? null };
  return ota.updateAvailable && !ota.mandatory ? { kind: 'ota' } : { kind: 'none' };
}

export function installBlockedReasonLabel(reason: string): string {
  switch (reason) {
    case 'mounted-volume':
      return t('updateBanner.desktopInstallReasonMountedVolume');
    case 'app-translocation':
      return t('updateBanner.desktopInstallReasonAppTranslocation');
    case 'read-only-volume':
      return t('updateBanner.desktopInstallReasonReadOnlyVolume');
    case 'external-volume':
      return t('updateBanner.desktopInstallReasonExternalVolume');
    case 'not-writable':
      return t('updateBanner.desktopInstallReasonNotWritable');
    default:
      return reason;
  }
}
