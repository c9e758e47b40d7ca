/** Unsaved changes to scheduled tasks. */
import { createFormDrafts } from '@/hooks/createFormDrafts';
import { changedFields, type EditedFields, NOTHING_EDITED } from '@/hooks/editedFields';
import { keyId } from '@/loading/useKeyedInstance';
import { Modal } from '@/modal/modalManager';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { t } from '@/text';
import { type ScheduledTaskEdit, scheduledTaskChangesOf } from './scheduledTaskEdit';

/** The edited fields of the tasks that are being edited. */
export const taskEdits = createFormDrafts<EditedFields<ScheduledTaskEdit>>(
  (edited) => Object.keys(changedFields(edited)).length > 0,
);

export const taskEditKey = (machineId: string | null | undefined, taskId: string) =>
  keyId([machineId, taskId]);

/** Asks for a confirmation before unsaved changes are discarded. Resolves with false if the user continues editing. */
export async function leaveTaskEdit(
  machineId: string | null | undefined,
  task: ScheduledTask,
): Promise<boolean> {
  const key = taskEditKey(machineId, task.id);
  const isChanged =
    Object.keys(scheduledTaskChangesOf(task, changedFields(taskEdits.get(key) ?? NOTHING_EDITED))).length > 0;
  const isSure =
    !isChanged ||
    (await Modal.confirm(
      t('settingsScheduledTasks.discardTitle'),
      t('settingsScheduledTasks.discardMessage'),
      { confirmText: t('common.discard'), destructive: true },
    ));
  if (isSure) taskEdits.set(key, null);
  return isSure;
}
