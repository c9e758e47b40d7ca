import { useEffect, useState } from 'react';
import { useNowTicker } from '@/hooks/useNowTicker';
import { useSocketConnectionDetail } from '@/hooks/useSocketConnectionDetail';
import {
  SOCKET_BANNER_GRACE_MS,
  type SocketConnectionDetail,
  shouldShowConnectionBanner,
} from '@/sync/socket/connectionDetail';
import { useIsMachineOnline, useLocalMachineId } from '@/sync/store/machineHooks';

/** Timers may fire a little early. */
const PAST_THE_GRACE_MS = 50;

/** The connection to the server once it has been down for long enough to say so, and a clock that runs meanwhile. */
export function useOutage(): { detail: SocketConnectionDetail; now: number } | null {
  const detail = useSocketConnectionDetail();
  const lookedAt = useLookAfterGrace(detail);
  const isLost = shouldShowConnectionBanner(detail, lookedAt);
  const tick = useNowTicker(isLost);
  return isLost ? { detail, now: Math.max(tick, lookedAt) } : null;
}

/**
 * Null while nobody knows: before the server has told of the machine, only a connection that stays away says that it can't
 * be reached.
 */
export function useIsMachineAway(machineId: string | undefined): boolean | null {
  const isOnline = useIsMachineOnline(machineId);
  const isLocal = useLocalMachineId() === machineId;
  const isConnectionLost = useIsConnectionLost();
  if (isOnline !== null) return !isOnline;
  return isConnectionLost && !isLocal ? true : null;
}

/** The same as an outage without the clock, at each tick of which a screen would render. */
function useIsConnectionLost(): boolean {
  const detail = useSocketConnectionDetail();
  return shouldShowConnectionBanner(detail, useLookAfterGrace(detail));
}

/** When the connection was last looked at: at first, and whenever the grace of a drop has ended. */
function useLookAfterGrace({ downSince }: SocketConnectionDetail): number {
  const [lookedAt, setLookedAt] = useState(Date.now);
  useEffect(() => {
    if (downSince === null) return;
    const left = Math.max(0, downSince + SOCKET_BANNER_GRACE_MS - Date.now());
    const timer = setTimeout(() => setLookedAt(Date.now()), left + PAST_THE_GRACE_MS);
    return () => clearTimeout(timer);
  }, [downSince]);
  return lookedAt;
}
