/** The state of the desktop app's update, for screens. Outside the desktop host, there is never an update. */
import { useEffect, useState } from 'react';
import { whilePending } from '@/components/ui/whilePending';
import { desktopUpdateAttention } from '@/sync/store/desktopUpdateStatus';
import { useStorage } from '@/sync/store/storage';
import { failureWords } from '@/text/failureWords';
import { isTauri } from '@/utils/tauri';
import { checkForDesktopUpdate, downloadDesktopUpdate, relaunchApp } from './desktopUpdater';

export const DESKTOP_UPDATE_CHECK_INTERVAL_MS = 4 * 60 * 60 * 1000;
const FIRST_CHECK_DELAY_MS = 3_000;

export function useTauriUpdate({ autoCheck = true } = {}) {
  const status = useStorage((state) => state.desktopUpdateStatus);
  const [error, setError] = useState<string | null>(null);
  const [checking, setChecking] = useState(false);

  useEffect(() => (autoCheck && isTauri() ? startChecks() : undefined), [autoCheck]);

  return {
    available: status?.available === true && !status.installBlocked,
    attention: desktopUpdateAttention(status),
    installBlocked: status?.installBlocked ?? null,
    applyFailure: status?.applyFailure ?? null,
    version: status?.version,
    notes: status?.notes,
    progress: status?.progress,
    downloading: status?.downloading ?? false,
    /** The error of the last download that was started here. */
    error,
    checking,
    /** Rejects if the check fails. */
    checkForUpdate: () => whilePending(checkForDesktopUpdate, setChecking),
    startDownload: () => {
      setError(null);
      return downloadDesktopUpdate().catch((failure) => setError(failureWords(failure)));
    },
    relaunchApp,
  };
}

function startChecks(): () => void {
  // This check runs in the background, so its failure isn't reported. The next one tries again.
  const check = () => void checkForDesktopUpdate().catch(() => {});
  const first = setTimeout(check, FIRST_CHECK_DELAY_MS);
  const repeating = setInterval(check, DESKTOP_UPDATE_CHECK_INTERVAL_MS);
  return () => {
    clearTimeout(first);
    clearInterval(repeating);
  };
}
