import { useState } from 'react';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ScheduledTaskDetailPanel, type ScheduledTaskDetailPanelProps } from './ScheduledTaskDetailPanel';

export type ScheduledTaskDetailModalProps = Pick<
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
      <AppModalHeader title={title} onClose={onClose} />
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
