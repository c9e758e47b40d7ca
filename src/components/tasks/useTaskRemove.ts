import { useAction } from '@/hooks/useAction';
import { Modal } from '@/modal/modalManager';
import { machineWobbaTaskRemove } from '@/sync/ops/wobbas';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useDaemonCapabilityStatus } from '@/sync/store/machineHooks';
import type { TaskRow } from '@/sync/tasks/taskList';
import { canRemoveTask, removeBody, TASK_REMOVE_CAPABILITY, todoIdOfTask } from '@/sync/tasks/taskRemoval';
import { noteRemovedWorkItem } from '@/sync/tasks/workItemsStore';
import { t } from '@/text';

/** Returns a function that removes a task after a confirmation, or undefined if tasks can't be removed. */
export function useTaskRemove(
  wobba: WobbaRecord | null,
  machineId: string,
  onRemoved?: (task: TaskRow) => void,
): ((task: TaskRow) => Promise<void>) | undefined {
  const status = useDaemonCapabilityStatus(machineId, TASK_REMOVE_CAPABILITY);
  const removal = useAction({ parallelRows: true });
  if (!wobba || !canRemoveTask(wobba, status, { kind: 'item' })) return undefined;
  const wobbaId = wobba.id;
  return async (task) => {
    if (!canRemoveTask(wobba, status, task)) return;
    const isConfirmed = await Modal.confirm(
      t('i18nSession.taskRemoveTitle', { title: task.title }),
      removeBody(task),
      { confirmText: t('i18nSession.taskRemoveAction'), destructive: true },
    );
    if (!isConfirmed) return;
    const todoId = todoIdOfTask(task.taskId);
    await removal.run(() => machineWobbaTaskRemove(machineId, { wobbaId, todoId }), {
      row: todoId,
      onDone: () => {
        noteRemovedWorkItem(machineId, wobbaId, todoId);
        onRemoved?.(task);
      },
      onFailure: (_, words) => Modal.alert(words),
    });
  };
}
