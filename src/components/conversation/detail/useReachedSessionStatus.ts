import { useIsMachineAway } from '@/hooks/useOutage';
import { type SessionStatus, useSessionStatus } from '@/sync/session/useSessionStatus';
import type { Session } from '@/sync/store/types';
import { useSessionWithCards } from '../controls/useComposerStatus';

/** If the app starts offline, it only has a cached record of the session, which may say that the session is online. */
export function useReachedSessionStatus(record: Session): SessionStatus {
  const session = useSessionWithCards(record);
  const isAway = useIsMachineAway(session.metadata?.machineId);
  return useSessionStatus(isAway ? { ...session, presence: session.activeAt } : session);
}
