/**
 * Checks for a new version of the app when the user asks for it: of the desktop app, in the app store, and of
 * the script bundle.
 */
import { useTauriUpdate } from '@/components/updates/useTauriUpdate';
import { useAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import { openWithOs } from '@/platform/openWithOs';
import { loadSync } from '@/sync/engine/lazySync';
import { useOtaStore } from '@/sync/ota/otaStore';
import { useUpdates } from '@/sync/ota/otaUpdates';
import { hasDesktopUpdateAttention } from '@/sync/store/desktopUpdateStatus';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { isTauri } from '@/utils/tauri';

/**
 * `check` returns nothing and reports its outcome in dialogs, while `checking` is true as long as
 * the action runs.
 */
export function useUpdateCheck(): { checking: boolean; check: () => void } {
  const { run, busy } = useAction();
  const { checkForUpdate } = useTauriUpdate({ autoCheck: false });
  const { otaEnabled, checkForUpdates, reloadApp } = useUpdates();

  const checkDesktop = async () => {
    await checkForUpdate();
    // Read from the store after the check has finished. A value taken during rendering would be
    // the one from before it.
    const { desktopUpdateStatus, setShowDesktopUpdateModal } = storage.getState();
    if (hasDesktopUpdateAttention(desktopUpdateStatus)) setShowDesktopUpdateModal(true);
    else showUpToDate();
  };
  // The order matters: a new package comes first, and if one is offered, the script bundle isn't
  // checked, even if the user declines. An available package without an address falls through to
  // the script check. "Up to date" needs both checks to have worked: if `refreshNativeUpdate`
  // gives false and no script update is found, this throws instead.
  const checkElsewhere = async () => {
    const { sync } = await loadSync();
    const isPackageChecked = await sync.refreshNativeUpdate();
    const packageUpdate = storage.getState().nativeUpdateStatus;
    if (packageUpdate?.available && packageUpdate.updateUrl) await offerPackage(packageUpdate.updateUrl);
    else if (otaEnabled && (await checkForUpdates())) await offerRestart(reloadApp);
    else if (isPackageChecked && !useOtaStore.getState().checkFailed) showUpToDate();
    // Both checks catch their errors, since they mostly run in the background.
    else throw new Error(t('settings.checkUpdateUnreachable'));
  };
  return {
    checking: busy,
    // `run` shows what the chosen function throws under this title, which is why neither function
    // has a `try` of its own.
    check: () =>
      void run(isTauri() ? checkDesktop : checkElsewhere, { failureTitle: t('settings.checkUpdateFailed') }),
  };
}

async function offerPackage(url: string): Promise<void> {
  const buttons = { confirmText: t('common.continue') };
  const isWanted = await Modal.confirm(
    t('updateBanner.nativeUpdateAvailable'),
    t('updateBanner.tapToUpdatePlayStore'),
    buttons,
  );
  // If the store can't be opened, nothing happens.
  if (isWanted) await openWithOs(url).catch(() => {});
}

/**
 * A failing restart isn't caught here, unlike a failing store link, so it reaches the action in
 * `useUpdateCheck` and is reported.
 */
async function offerRestart(restart: () => Promise<void>): Promise<void> {
  const buttons = { confirmText: t('updateBanner.restartNow') };
  if (await Modal.confirm(t('updateBanner.updateAvailable'), t('updateBanner.readyToRestart'), buttons)) {
    await restart();
  }
}

/**
 * Reached from both paths, and only when there was nothing to offer.
 */
function showUpToDate(): void {
  Modal.alert(t('settings.checkUpdate'), t('settings.alreadyLatest'));
}
