import { useEffect, useRef } from 'react';
import { announce } from '@/platform/announce';
import { t } from '@/text';

/** A connection that comes and goes is announced as one outage. */
const LASTING_MS = 4000;

type State = 'status.connected' | 'status.authExpiredRelogin' | 'status.serverConnectionLost';

/**
 * Has screen readers say once that the connection is lost, and once that it is back. The words on the banner change with
 * every attempt to reconnect.
 */
export function useOutageAnnouncement(outage: { authExpired: boolean } | undefined): void {
  const state: State = !outage
    ? 'status.connected'
    : outage.authExpired
      ? 'status.authExpiredRelogin'
      : 'status.serverConnectionLost';
  const announced = useRef<State>('status.connected');
  useEffect(() => {
    if (state === announced.current) return;
    const timer = setTimeout(() => {
      announced.current = state;
      announce(t(state));
    }, LASTING_MS);
    return () => clearTimeout(timer);
  }, [state]);
}
