/**
 * Offers to reload an open browser tab as soon as a part of its version is missing, because the server has a newer one.
 * Imported for its effect.
 */
import { currentToast, presentToast } from '@/components/ui/toast/toastPresenter';
import { isPageOutdated, watchLostBundles } from '@/platform/pageVersion';
import { isAppReloading } from '@/platform/reloadApp';
import { t } from '@/text';

/** The notice covers the top of the page. After this, the next missing part offers the reload again. */
const NOTICE_MS = 30_000;

watchLostBundles(() => void offerReload());

/** Unlike `reloadApp`, it lets the browser ask first if a composer holds files that couldn't be kept. */
export const reloadPage = () => window.location.reload();

async function offerReload(): Promise<void> {
  if (isAppReloading() || !(await isPageOutdated())) return;
  const toast = currentToast();
  // Many parts are missing at once. An offer that was shown anew each time would take no press yet.
  if (toast?.type === 'action' && toast.onAction === reloadPage) return;
  const offer = {
    type: 'action',
    title: t('updateBanner.updateAvailable'),
    icon: 'arrow-up-circle',
    actionLabel: t('loadError.retry'),
    onAction: reloadPage,
    position: 'top',
    testID: 'newer-version',
  } as const;
  presentToast(offer, NOTICE_MS);
}
