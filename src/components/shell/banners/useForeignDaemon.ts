/** Polls the desktop host for the owner of the daemon behind this window, and replaces a foreign daemon on request. */
import { useEffect, useRef, useState } from 'react';
import { useAction } from '@/hooks/useAction';
import { hostCommand } from '@/platform/desktopHostCommands';
import { failureWords } from '@/text/failureWords';
import { errorText } from '@/utils/errorText';
import { frontendLog, isTauri } from '@/utils/tauri';
import { type ForeignDaemonStatus, readForeignDaemon } from './foreignDaemon';

const POLL_MS = 15_000;

export function useForeignDaemon() {
  const [status, setStatus] = useState<ForeignDaemonStatus | null>(null);
  const [restartError, setRestartError] = useState<string | null>(null);
  /** Number of restarts so far. An answer to a request from before the last restart describes a daemon that is gone. */
  const restarts = useRef(0);

  useEffect(() => {
    if (!isTauri()) return;
    const poll = () => {
      const restartsAtRequest = restarts.current;
      hostCommand('norvo_foreign_daemon').then(
        (answer) => {
          if (restartsAtRequest === restarts.current) setStatus(readForeignDaemon(answer));
        },
        (error) => frontendLog(`[ForeignDaemonBanner] status failed: ${errorText(error)}`, 'warn'),
      );
    };
    poll();
    const timer = setInterval(poll, POLL_MS);
    return () => clearInterval(timer);
  }, []);

  const { busy, run } = useAction();
  const restart = () => {
    setRestartError(null);
    void run(() => hostCommand('norvo_restart_foreign_daemon'), {
      onDone: () => {
        restarts.current += 1;
        setStatus(null);
      },
      onFailure: (error) => setRestartError(failureWords(error)),
    });
  };

  return { status, restarting: busy, restartError, restart };
}
