import { LocalDaemonConnecting } from '@/components/machines/readiness/LocalDaemonConnecting';
import { TargetMachineOffline } from '@/components/machines/readiness/TargetMachineOffline';
import { usePendingHomeView } from '@/sync/personas/useHomeMode';
import { NoConversationFrame } from './NoConversationFrame';

/** The home while it is not known what the persona machine can do. */
export function PendingHome() {
  return (
    <NoConversationFrame>
      <PendingMachine />
    </NoConversationFrame>
  );
}

export function PendingMachine() {
  return usePendingHomeView() === 'offline' ? <TargetMachineOffline /> : <LocalDaemonConnecting />;
}
