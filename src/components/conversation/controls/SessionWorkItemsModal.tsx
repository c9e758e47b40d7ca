import { WorkItemsModal } from '@/components/tasks/background/WorkItemsModal';
import { useOrchestrationFlow } from '@/components/tasks/flow/useOrchestrationFlow';

/** The background work of a conversation, with the task flow of the persona that owns it. */
export function SessionWorkItemsModal({
  machineId,
  sessionId,
  profileId,
  onOpenThread,
  onClose,
}: {
  machineId: string;
  sessionId: string;
  profileId: string | null | undefined;
  onOpenThread: (threadId: string) => void;
  onClose: () => void;
}) {
  const { flow } = useOrchestrationFlow({ machineId, profileId });
  const openThread = (threadId: string) => {
    onClose();
    onOpenThread(threadId);
  };
  return (
    <WorkItemsModal
      machineId={machineId}
      sessionId={sessionId}
      orchestrationFlow={flow}
      onOpenThread={openThread}
      onClose={onClose}
    />
  );
}
