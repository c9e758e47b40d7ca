/**
 * Unsaved input in the forms of scheduled tasks. It is kept when the page closes, since a browser's Back
 * button doesn't ask for a confirmation.
 */
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { keyId } from '@/loading/useKeyedInstance';
import { Modal } from '@/modal/modalManager';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { captureAccount } from '@/sync/server/captureAccount';
import { t } from '@/text';
import { withEntry } from '@/utils/mapEntries';
import { type ScheduledTaskEdit, scheduledTaskChangesOf } from './scheduledTaskEdit';

/** A draft is only available to the account in which it was written. */
export function createFormDrafts<Form>() {
  type Draft = { form: Form | null; isSameAccount: () => boolean };
  const store = createStore<ReadonlyMap<string, Draft>>(() => new Map());
  const get = (key: string): Form | null => {
    const draft = store.getState().get(key);
    return draft?.isSameAccount() ? draft.form : null;
  };
  return {
    get,
    useForm: (key: string): Form | null => useStore(store, () => get(key)),
    set: (key: string, form: Form | null) =>
      store.setState((forms) => withEntry(forms, key, { form, isSameAccount: captureAccount() }), true),
  };
}

/** The changed fields of the tasks that are being edited. */
export const taskEdits = createFormDrafts<Partial<ScheduledTaskEdit>>();

export const taskEditKey = (machineId: string | null | undefined, taskId: string) =>
  keyId([machineId, taskId]);

/** Asks for a confirmation before unsaved changes are discarded. Resolves with false if the user continues editing. */
export async function leaveTaskEdit(
  machineId: string | null | undefined,
  task: ScheduledTask,
): Promise<boolean> {
  const key = taskEditKey(machineId, task.id);
  const isChanged = Object.keys(scheduledTaskChangesOf(task, taskEdits.get(key) ?? {})).length > 0;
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
