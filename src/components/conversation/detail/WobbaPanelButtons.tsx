/** The buttons for a persona in its details. */
import { useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { useDeleteWobba } from '@/components/wobba/useDeleteWobba';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useDaemonCapabilityStatus } from '@/sync/store/machineHooks';
import { canCreateTask, WOBBA_TASK_CAPABILITY } from '@/sync/tasks/createTask';
import { t } from '@/text';

const ICON_SIZE = 16;
const SLOP = 8;

export function WobbaNewTaskButton({
  wobba,
  machineId,
  onPress,
}: {
  wobba: WobbaRecord;
  machineId: string;
  onPress: () => void;
}) {
  const { colors } = useUnistyles().theme;
  const status = useDaemonCapabilityStatus(machineId, WOBBA_TASK_CAPABILITY);
  if (!canCreateTask(wobba, status)) return null;
  return (
    <Button
      label={t('wobbaTask.menu')}
      leading={<Icon name="add" size={ICON_SIZE} color={colors.text} />}
      variant="ghost"
      size="compact"
      focusVisibleRing
      hitSlop={SLOP}
      onPress={onPress}
      testID="wobba-new-task"
    />
  );
}

export function WobbaDeleteButton({
  wobba,
  machineId,
  onDeleted,
}: {
  wobba: WobbaRecord;
  machineId: string;
  onDeleted: () => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const { canDelete, deleteWobba } = useDeleteWobba(wobba, { machineId, onDeleted });
  if (!canDelete) return null;
  return (
    <Button
      label={t('wobbaDelete.menu')}
      leading={<Icon name="trash-outline" size={ICON_SIZE} color={textSecondary} />}
      variant="ghost"
      size="compact"
      textStyle={{ color: textSecondary }}
      focusVisibleRing
      hitSlop={SLOP}
      onPress={() => void deleteWobba()}
      testID="wobba-delete"
    />
  );
}
