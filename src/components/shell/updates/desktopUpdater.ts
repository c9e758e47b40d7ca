/** Checks for an update of the desktop app, downloads it and restarts into it. The status is in the store. */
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
/** While it runs it alone writes the status: a check would have the dialog offer the download once more. */
let download: Promise<void> | null = null;

/** Fails when the host can't tell. */
export async function checkForDesktopUpdate(): Promise<void> {
  if (!isTauri() || download) return;
  try {
    const answer = await hostCommand('velopack_check');
    if (!download) takeCheck(answer);
  } catch (error) {
    // An offer that can't be confirmed may have been withdrawn.
    if (!download && storage.getState().desktopUpdateStatus?.available) takeCheck(null);
    throw error;
  }
}

/** Fails with what the dialog shows. A second call shares the download that runs. */
export function downloadDesktopUpdate(): Promise<void> {
  download ??= runDownload().finally(() => {
    download = null;
  });
  return download;
}

/** Each way is tried when the one before has failed. */
export function relaunchApp(): Promise<unknown> {
  return hostCommand('velopack_apply_and_restart')
    .catch(() => hostCommand('restart_app'))
    .catch(reloadApp);
}

function takeCheck(answer: unknown): void {
  const { applyDesktopUpdateStatus, setShowDesktopUpdateModal } = storage.getState();
  const status = statusFromCheck(answer);
  applyDesktopUpdateStatus(status);
  // Left open with nothing to show, the dialog would spring up with the next update.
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
      // The host is told to stop only later, and a last event may be on its way.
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
