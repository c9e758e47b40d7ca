/** Which sign-in form a device gets, and the choice of region that both forms have. */
import type { OfficialRegion } from '@/config/officialClouds';
import { _clearServerEditionCache, fetchServerEdition } from '@/config/serverEdition';
import type { PlatformName } from '@/platform/runningApp';
import { parseUrl } from '@/sync/server/endpointPolicy';
import { getOfficialCloudRegion, setOfficialCloudRegion } from '@/sync/server/serverRegion';
import { t } from '@/text';

export function shouldUseInAppLogin(platform: PlatformName, socialLoginAllowed: boolean): boolean {
  return platform !== 'web' || !socialLoginAllowed;
}

export function switchOfficialRegion(region: OfficialRegion): void {
  setOfficialCloudRegion(region);
  refreshServerEdition();
}

/** Begins to load the sign-in methods of a newly chosen server before the form needs them. */
export function refreshServerEdition(): void {
  _clearServerEditionCache();
  void fetchServerEdition();
}

export function regionHint(serverUrl: string): string {
  switch (getOfficialCloudRegion(serverUrl)) {
    case 'cn':
      return t('i18nAuth.regionCnMethodsHint');
    case 'global':
      return t('i18nAuth.regionGlobalMethodsHint');
    case 'custom':
      return t('i18nAuth.customServerActive', { host: parseUrl(serverUrl)?.hostname || 'custom' });
  }
}
