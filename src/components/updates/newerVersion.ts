/**
 * Brings an open browser tab to the version that the server has now, as soon as a part of its own version is missing.
 * Imported for its effect.
 */
import { currentToast, presentToast } from '@/components/ui/toast/toastPresenter';
import { isPageOutdated, runningVersion, watchLostBundles } from '@/platform/pageVersion';
import { isAppReloading, reloadApp } from '@/platform/reloadApp';
import { noteReloadLoss, reloadWouldLose } from '@/platform/reloadLosses';
import { readTabMemory, writeTabMemory } from '@/platform/tabMemory';
import { storage } from '@/sync/store/storage';
import { isOnItsWay } from '@/sync/submissions/submissions';
import { t } from '@/text';
import { pause } from '@/utils/pause';

const LEFT_VERSIONS_KEY = 'left-versions';
/** A message on its way, or a sentence being typed, is mostly done by then. */
const TRIES = 8;
const TRY_EVERY_MS = 1_000;
const NOTICE_MS = 600_000;

let isResponding = false;

noteReloadLoss(() => {
  const { realtimeSessionId, sessionSubmissions } = storage.getState();
  return !!realtimeSessionId || [...sessionSubmissions.values()].some((sent) => sent.some(isOnItsWay));
});
watchLostBundles(() => void respond());

async function respond(): Promise<void> {
  if (isResponding || isAppReloading()) return;
  isResponding = true;
  if (await isPageOutdated()) {
    if (await untilNothingIsLost()) await reloadOnce();
    else offerReload();
  }
  isResponding = false;
}

async function untilNothingIsLost(): Promise<boolean> {
  for (let attempt = 1; reloadWouldLose(); attempt += 1) {
    if (attempt === TRIES) return false;
    await pause(TRY_EVERY_MS);
  }
  return true;
}

/** Servers that disagree about the version could otherwise make the page reload for ever. */
async function reloadOnce(): Promise<void> {
  const version = runningVersion() ?? '';
  const left = readTabMemory(LEFT_VERSIONS_KEY) ?? '';
  writeTabMemory(LEFT_VERSIONS_KEY, left + version);
  const isNoted = readTabMemory(LEFT_VERSIONS_KEY) === left + version;
  if (isNoted && !left.includes(version)) await reloadApp();
  else offerReload();
}

/** Many parts are missing at once. An offer that was shown anew each time would take no press yet. */
function offerReload(): void {
  const toast = currentToast();
  if (toast?.type === 'action' && toast.onAction === reloadApp) return;
  const words = { title: t('updateBanner.updateAvailable'), message: t('updateBanner.reloadToUpdate') };
  const action = { actionLabel: t('loadError.retry'), onAction: reloadApp, testID: 'newer-version' };
  presentToast({ ...words, ...action, type: 'action', icon: 'arrow-up-circle', position: 'top' }, NOTICE_MS);
}
