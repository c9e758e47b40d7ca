import { Item } from '@/components/ui/Item';
import type { IconName } from '@/components/ui/icons/Icon';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { useNowOf } from '@/hooks/useNow';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import {
  formatOver,
  formatSchedule,
  formatSecondaryLine,
  getScheduledTaskStatus,
  isFailing,
} from './scheduledTaskTexts';

const TIMES_REFRESH_MS = 30_000;

export function ScheduledTaskCard({
  task,
  machineId,
  onViewDetails,
}: {
  task: ScheduledTask;
  machineId: string;
  onViewDetails: () => void;
}) {
  const now = useNowOf(machineId, TIMES_REFRESH_MS);
  const texts = [formatSchedule(task.schedule, task.timezone), formatSecondaryLine(task, now)];
  return (
    <Item
      title={task.name}
      titleLines={1}
      subtitle={texts.filter(Boolean).join(' · ')}
      subtitleLines={1}
      icon={<RowIcon name={iconOf(task)} color={getScheduledTaskStatus(task)} />}
      onPress={onViewDetails}
      testID={`scheduled-task-${task.id}`}
    />
  );
}

function iconOf(task: ScheduledTask): IconName {
  if (task.state.running_since) return 'sync';
  if (!task.enabled) return formatOver(task) ? 'checkmark-circle-outline' : 'pause-circle-outline';
  return isFailing(task) ? 'alert-circle-outline' : 'ellipse-outline';
}
