import { LocalDaemonConnecting } from '@/components/machines/readiness/LocalDaemonConnecting';
import { TargetMachineOffline } from '@/components/machines/readiness/TargetMachineOffline';
import { useFirstScreenWaits } from '@/hooks/useFirstScreenWaits';
import { usePendingHomeView } from '@/sync/personas/useHomeMode';
import { NoConversationFrame } from './NoConversationFrame';

/** The home until it is known whether the machine offers personas. */
export function PendingHome() {
  return (
    <NoConversationFrame>
      <PendingMachine />
    </NoConversationFrame>
  );
}

export function PendingMachine() {
  const view = usePendingHomeView();
  useFirstScreenWaits(view === 'connecting');
  return view === 'offline' ? <TargetMachineOffline /> : <LocalDaemonConnecting />;
}
