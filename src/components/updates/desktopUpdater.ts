/** Checks for an update of the desktop app, downloads it and restarts into it. The store contains its status. */
import { hostCommand, subscribeHostEvent } from '@/platform/desktopHostCommands';
import { reloadApp } from '@/platform/reloadApp';
import {
  autoShowKey,
  DOWNLOADED,
  hasDesktopUpdateAttention,
  statusFromCheck,
} from '@/sync/store/desktopUpdateStatus';
import { storage } from '@/sync/store/storage';
import { isTauri } from '@/utils/tauri';

let lastAutoShown: string | null = null;
/** While a download runs, only it writes the status: a check would make the dialog offer the download again. */
let download: Promise<void> | null = null;

/** Rejects if the host fails to check. */
export async function checkForDesktopUpdate(): Promise<void> {
  if (!isTauri() || download) return;
  try {
    const answer = await hostCommand('velopack_check');
    if (!download) takeCheck(answer);
  } catch (error) {
    // The update may have been withdrawn, so an offer is dropped if it can't be confirmed.
    if (!download && storage.getState().desktopUpdateStatus?.available) takeCheck(null);
    throw error;
  }
}

/** Rejects with the error that the dialog shows. A second call shares the running download. */
export function downloadDesktopUpdate(): Promise<void> {
  download ??= runDownload().finally(() => {
    download = null;
  });
  return download;
}

/** Each method is tried if the one before has failed. */
export function relaunchApp(): Promise<unknown> {
  return hostCommand('velopack_apply_and_restart')
    .catch(() => hostCommand('restart_app'))
    .catch(reloadApp);
}

function takeCheck(answer: unknown): void {
  const { applyDesktopUpdateStatus, setShowDesktopUpdateModal } = storage.getState();
  const status = statusFromCheck(answer);
  applyDesktopUpdateStatus(status);
  // A dialog left open with nothing to show would pop up with the next update.
  if (!hasDesktopUpdateAttention(status)) setShowDesktopUpdateModal(false);
  const key = autoShowKey(status);
  if (key === null || key === lastAutoShown) return;
  lastAutoShown = key;
  setShowDesktopUpdateModal(true);
}

async function runDownload(): Promise<void> {
  const { desktopUpdateStatus: status, applyDesktopUpdateStatus: apply } = storage.getState();
  if (status?.installBlocked) {
    throw new Error('Norvo must be moved to the Applications folder before it can update.');
  }
  if (!status?.available || !status.version) throw new Error('No update data available');

  const offer = { available: true, version: status.version };
  let isRunning = true;
  let stopListening = () => {};
  apply({ ...offer, notes: status.notes, downloading: true, progress: 0 });
  try {
    stopListening = await subscribeHostEvent('velopack://download-progress', (percent) => {
      // An event may still arrive before the host has removed the listener.
      if (isRunning) apply({ ...offer, downloading: true, progress: progressOf(percent) });
    });
    await hostCommand('velopack_download');
    apply({ ...offer, downloading: false, progress: DOWNLOADED });
  } catch (error) {
    apply({ ...offer, downloading: false });
    throw error;
  } finally {
    isRunning = false;
    stopListening();
  }
}

function progressOf(percent: unknown): number | undefined {
  return typeof percent === 'number' ? Math.min(DOWNLOADED - 1, Math.max(0, percent)) : undefined;
}
