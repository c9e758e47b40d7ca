import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useNow } from '@/hooks/useNow';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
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
  onViewDetails,
}: {
  task: ScheduledTask;
  onViewDetails: () => void;
}) {
  const now = useNow(TIMES_REFRESH_MS);
  const texts = [formatSchedule(task.schedule, task.timezone), formatSecondaryLine(task, now)];
  return (
    <PlainPressable
      feedback="fill"
      onPress={onViewDetails}
      style={styles.row}
      testID={`scheduled-task-${task.id}`}
    >
      <Icon name={iconOf(task)} size={20} color={getScheduledTaskStatus(task)} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {task.name}
        </Text>
        <Text numberOfLines={2} style={styles.line}>
          {texts.filter(Boolean).join(' · ')}
        </Text>
      </View>
    </PlainPressable>
  );
}

function iconOf(task: ScheduledTask): IconName {
  if (task.state.running_since) return 'sync';
  if (!task.enabled) return formatOver(task) ? 'checkmark-circle-outline' : 'pause-circle-outline';
  return isFailing(task) ? 'alert-circle-outline' : 'ellipse-outline';
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingVertical: ui.space[3],
    paddingHorizontal: ui.space[4],
  },
  texts: { flex: 1, minWidth: 0 },
  name: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  line: { ...ui.type.secondary, color: theme.colors.textSecondary },
}));
