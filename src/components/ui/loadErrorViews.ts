import type { LoadErrorClass } from '@/utils/loadError';
import type { IconName } from './icons/Icon';

type LoadErrorView = {
  icon: IconName;
  title: `loadError.${LoadErrorClass}`;
  hint: `loadError.${LoadErrorClass}Hint`;
};

export const LOAD_ERROR_VIEWS: Record<LoadErrorClass, LoadErrorView> = {
  timeout: { icon: 'time-outline', title: 'loadError.timeout', hint: 'loadError.timeoutHint' },
  offline: { icon: 'cloud-offline-outline', title: 'loadError.offline', hint: 'loadError.offlineHint' },
  network: { icon: 'cloud-offline-outline', title: 'loadError.network', hint: 'loadError.networkHint' },
  auth: { icon: 'lock-closed-outline', title: 'loadError.auth', hint: 'loadError.authHint' },
  failed: { icon: 'alert-circle-outline', title: 'loadError.failed', hint: 'loadError.failedHint' },
};
