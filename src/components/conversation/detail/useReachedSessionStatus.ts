import { useIsMachineAway } from '@/components/shell/banners/useOutage';
import { type SessionStatus, useSessionStatus } from '@/sync/session/useSessionStatus';
import type { Session } from '@/sync/store/types';

/** Started without a network, the app has only a saved record of the session, which may say that it is online. */
export function useReachedSessionStatus(session: Session): SessionStatus {
  const isAway = useIsMachineAway(session.metadata?.machineId);
  return useSessionStatus(isAway ? { ...session, presence: session.activeAt } : session);
}
