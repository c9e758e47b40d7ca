import { useEffect, useState } from 'react';
import { useNowTicker } from '@/hooks/useNowTicker';
import { useSocketConnectionDetail } from '@/hooks/useSocketConnectionDetail';
import {
  SOCKET_BANNER_GRACE_MS,
  type SocketConnectionDetail,
  shouldShowConnectionBanner,
} from '@/sync/socket/connectionDetail';

/** Timers may fire a little early. */
const PAST_THE_GRACE_MS = 50;

/** The connection to the server once it has been down for long enough to say so, and a clock that runs meanwhile. */
export function useOutage(): { detail: SocketConnectionDetail; now: number } | null {
  const detail = useSocketConnectionDetail();
  const { enabled, authExpired, status, downSince } = detail;
  const isDown = enabled && (authExpired || status !== 'connected');
  const tick = useNowTicker(isDown);
  const [graceEndedAt, setGraceEndedAt] = useState(0);

  // The grace ends between two ticks.
  useEffect(() => {
    if (!isDown || downSince === null) return;
    const left = downSince + SOCKET_BANNER_GRACE_MS - Date.now();
    if (left <= 0) return;
    const timer = setTimeout(() => setGraceEndedAt(Date.now()), left + PAST_THE_GRACE_MS);
    return () => clearTimeout(timer);
  }, [isDown, downSince]);

  const now = Math.max(tick, graceEndedAt);
  return shouldShowConnectionBanner(detail, now) ? { detail, now } : null;
}
