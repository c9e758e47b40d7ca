/**
 * Offers to reload an open browser tab as soon as a part of its version is missing, because the server has a newer one.
 * Imported for its effect.
 */
import { currentToast, presentToast } from '@/components/ui/toast/toastPresenter';
import { isPageOutdated, watchLostBundles } from '@/platform/pageVersion';
import { isAppReloading, reloadApp } from '@/platform/reloadApp';
import { t } from '@/text';

const NOTICE_MS = 600_000;

watchLostBundles(() => void offerReload());

async function offerReload(): Promise<void> {
  if (isAppReloading() || !(await isPageOutdated())) return;
  const toast = currentToast();
  // Many parts are missing at once. An offer that was shown anew each time would take no press yet.
  if (toast?.type === 'action' && toast.onAction === reloadApp) return;
  const offer = {
    type: 'action',
    title: t('updateBanner.updateAvailable'),
    icon: 'arrow-up-circle',
    actionLabel: t('loadError.retry'),
    onAction: reloadApp,
    position: 'top',
    testID: 'newer-version',
  } as const;
  presentToast(offer, NOTICE_MS);
}
