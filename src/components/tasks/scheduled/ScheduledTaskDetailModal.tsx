import { useState } from 'react';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { openRunConversation } from './openRunConversation';
import { ScheduledTaskDetailPanel, type ScheduledTaskDetailPanelProps } from './ScheduledTaskDetailPanel';
import { useScheduledTasks } from './useScheduledTasks';

/** Shows a machine's task over a conversation until the task is removed. Null closes it. */
export function MachineTaskModal({
  machineId,
  taskId,
  onClose,
}: {
  machineId: string;
  taskId: string | null;
  onClose: () => void;
}) {
  const { tasks, toggleTask, deleteTask, updateTask, runTaskNow } = useScheduledTasks({
    machineId,
    pollingInterval: 0,
  });
  const task = tasks.find(({ id }) => id === taskId) ?? null;
  const viewSession = (sessionId: string) => {
    onClose();
    void openRunConversation(machineId, sessionId);
  };
  return (
    <ScheduledTaskDetailModal
      task={task}
      visible={task !== null}
      onClose={onClose}
      machineId={machineId}
      onToggle={toggleTask}
      onDelete={deleteTask}
      onUpdate={updateTask}
      onRunNow={runTaskNow}
      onViewSession={viewSession}
    />
  );
}

type ScheduledTaskDetailModalProps = Pick<
  ScheduledTaskDetailPanelProps,
  'machineId' | 'onToggle' | 'onDelete' | 'onUpdate' | 'onRunNow' | 'onViewSession'
> & {
  task: ScheduledTask | null;
  visible: boolean;
  onClose: () => void;
};

export function ScheduledTaskDetailModal({
  task,
  visible,
  onClose,
  ...panel
}: ScheduledTaskDetailModalProps) {
  const [isEditing, setEditing] = useState(false);
  if (!task) return null;
  const title = t(
    visible && isEditing ? 'settingsScheduledTasks.editTask' : 'settingsScheduledTasks.taskDetails',
  );
  return (
    <AppModal
      variant="center"
      visible={visible}
      onClose={onClose}
      width={ui.content.dialogWide}
      cardStyle={{ maxHeight: '80%' }}
      avoidKeyboard
    >
      <AppModalHeader title={title} subtitle={task.name} onClose={onClose} />
      <ScheduledTaskDetailPanel
        {...panel}
        task={task}
        onDeleted={onClose}
        onRequestClose={onClose}
        onEditingChange={setEditing}
      />
    </AppModal>
  );
}
