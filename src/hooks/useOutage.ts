import { useEffect, useState } from 'react';
import { useNowTicker } from '@/hooks/useNowTicker';
import { useSocketConnectionDetail } from '@/hooks/useSocketConnectionDetail';
import { type MachinePresence, machinePresence } from '@/sync/machines/machinePresence';
import {
  SOCKET_BANNER_GRACE_MS,
  type SocketConnectionDetail,
  shouldShowConnectionBanner,
} from '@/sync/socket/connectionDetail';
import { useIsMachineOnline, useLocalMachineId } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { elapsedSince } from '@/utils/clock';

/** Allows for timers that fire a little early. */
const PAST_THE_GRACE_MS = 50;

/**
 * Returns the connection's state once it has been down long enough to inform the user, with a clock that
 * ticks meanwhile.
 */
export function useOutage(): { detail: SocketConnectionDetail; now: number } | null {
  const detail = useSocketConnectionDetail();
  const lookedAt = useLookAfterGrace(detail);
  const isLost = shouldShowConnectionBanner(detail, lookedAt);
  const tick = useNowTicker(isLost);
  return isLost ? { detail, now: Math.max(tick, lookedAt) } : null;
}

/** What a screen says of a machine. Null until the server has reported it. */
export function useMachinePresence(machineId: string | undefined): MachinePresence | null {
  const isConnectionLost = useIsConnectionLost();
  return useStorage(({ machines, localMachineId }) => {
    const machine = machines.get(machineId ?? '');
    if (machine) return machinePresence(machine, localMachineId, isConnectionLost);
    return isConnectionLost && machineId !== localMachineId ? 'unknown' : null;
  });
}

/**
 * Returns null while it isn't known. Until the server has reported the machine's status, it counts as away
 * only if the connection stays lost.
 */
export function useIsMachineAway(machineId: string | undefined): boolean | null {
  const isOnline = useIsMachineOnline(machineId);
  const isLocal = useLocalMachineId() === machineId;
  const isConnectionLost = useIsConnectionLost();
  if (isOnline !== null) return !isOnline;
  return isConnectionLost && !isLocal ? true : null;
}

/**
 * Whether messages for the machine wait on this device. Unlike an outage, this doesn't have to last before it counts.
 */
export function useIsOutOfReach(machineId: string | undefined): boolean {
  const { enabled, downSince } = useSocketConnectionDetail();
  const isOnline = useIsMachineOnline(machineId);
  const isLocal = useLocalMachineId() === machineId;
  return !isLocal && (isOnline === false || (enabled && downSince !== null));
}

/** Like `useOutage`, but without its clock, which would render the screen at every tick. */
export function useIsConnectionLost(): boolean {
  const detail = useSocketConnectionDetail();
  return shouldShowConnectionBanner(detail, useLookAfterGrace(detail));
}

/**
 * Returns the time at which the connection was last checked: at first, when an outage begins, and whenever its grace period
 * has ended.
 */
function useLookAfterGrace({ downSince }: SocketConnectionDetail): number {
  const [look, setLook] = useState(() => ({ downSince, at: Date.now() }));
  useEffect(() => {
    if (downSince === null) return;
    const left = Math.max(0, SOCKET_BANNER_GRACE_MS - elapsedSince(downSince));
    const timer = setTimeout(() => setLook({ downSince, at: Date.now() }), left + PAST_THE_GRACE_MS);
    return () => clearTimeout(timer);
  }, [downSince]);
  // An outage that began after the last check would seem to lie in the future, and thus long ago.
  return downSince === null || look.downSince === downSince ? look.at : downSince;
}
