/** What is half-written in the forms of scheduled tasks. It outlives their pages: a browser's back button asks nobody. */
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { keyId } from '@/loading/useKeyedInstance';
import { Modal } from '@/modal/modalManager';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { captureAccount } from '@/sync/server/captureAccount';
import { t } from '@/text';
import { withEntry } from '@/utils/mapEntries';
import { type ScheduledTaskEdit, scheduledTaskChangesOf } from './scheduledTaskEdit';

/** A form belongs to the account in which it was written. */
export function createHeldForms<Form>() {
  type Held = { form: Form | null; isSameAccount: () => boolean };
  const store = createStore<ReadonlyMap<string, Held>>(() => new Map());
  const get = (key: string): Form | null => {
    const held = store.getState().get(key);
    return held?.isSameAccount() ? held.form : null;
  };
  return {
    get,
    useForm: (key: string): Form | null => useStore(store, () => get(key)),
    set: (key: string, form: Form | null) =>
      store.setState((forms) => withEntry(forms, key, { form, isSameAccount: captureAccount() }), true),
  };
}

/** The changed fields of tasks that are being edited. */
export const taskEdits = createHeldForms<Partial<ScheduledTaskEdit>>();

export const taskEditKey = (machineId: string | null | undefined, taskId: string) =>
  keyId([machineId, taskId]);

/** Asks before changes are dropped. False when the user would rather go on with them. */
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
