/** When the app looks for updates while it is used. */
import { useEffect } from 'react';
import { isAppActive, watchAppState } from '@/platform/appState';
import { checkForOtaUpdate, otaEnabled } from './otaUpdates';

export const OTA_FOREGROUND_CHECK_INTERVAL_MS = 5 * 60_000;
const FIRST_CHECK_DELAY_MS = 2_000;

export function useOtaUpdateCadence(): void {
  useEffect(() => (otaEnabled ? startCadence() : undefined), []);
}

function startCadence(): () => void {
  // Forced, so a recent check doesn't suppress it; one still running is joined.
  const check = () => void checkForOtaUpdate({ force: true });
  let repeating: ReturnType<typeof setInterval> | null = null;
  const start = () => {
    // Keeps an interval that already runs. A second would overwrite its handle, and `stop` could
    // no longer clear the first.
    repeating ??= setInterval(check, OTA_FOREGROUND_CHECK_INTERVAL_MS);
  };
  const stop = () => {
    if (repeating !== null) clearInterval(repeating);
    // Without the null, `start` would take the cleared interval for a running one and never repeat
    // again.
    repeating = null;
  };

  const first = setTimeout(check, FIRST_CHECK_DELAY_MS);
  if (isAppActive()) start();
  const unwatch = watchAppState((active) => {
    if (!active) return stop();
    // Not forced: switching back and forth quickly starts at most one check a minute.
    void checkForOtaUpdate();
    start();
  });
  return () => {
    clearTimeout(first);
    unwatch();
    stop();
  };
}
