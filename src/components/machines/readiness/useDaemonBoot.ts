/** Follows the desktop host while it starts its daemon. Outside the desktop host, it only waits. */
import { useEffect, useState } from 'react';
import { useAction } from '@/hooks/useAction';
import {
  type DaemonBootSnapshot,
  retryLocalDaemon,
  subscribeDaemonBootStatus,
} from '@/sync/socket/daemonBootStatus';
import { isTauri } from '@/utils/tauri';
import type { DaemonFailure } from './machineOnboardingState';

export const DAEMON_CONNECT_TIMEOUT_MS = 12_000;

const TIMED_OUT: DaemonFailure = { phase: 'failed', kind: 'connect-timeout', detail: '' };

export function useDaemonBoot(): { failure: DaemonFailure | null; retrying: boolean; retry: () => void } {
  const [snapshot, setSnapshot] = useState<DaemonBootSnapshot | null>(null);

  useEffect(() => {
    if (!isTauri()) return;
    const subscription = subscribeDaemonBootStatus(setSnapshot);
    const timer = setTimeout(
      () => setSnapshot((current) => (current?.phase === 'failed' ? current : TIMED_OUT)),
      DAEMON_CONNECT_TIMEOUT_MS,
    );
    return () => {
      clearTimeout(timer);
      void subscription.then((end) => end());
    };
  }, []);

  const { busy, run } = useAction();
  const retry = () => void run(retryLocalDaemon, { onDone: (answer) => answer && setSnapshot(answer) });

  return { failure: snapshot?.phase === 'failed' ? snapshot : null, retrying: busy, retry };
}
