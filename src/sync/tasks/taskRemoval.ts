/** What the removal of a task brings about. Only the items of a persona's plan can be removed. */
import { t } from '@/text';
import type { DaemonCapabilityStatus } from '../store/machineHooks';
import type { TaskRow } from './taskList';

export const TASK_REMOVE_CAPABILITY = 'wobba.task.remove.v1';

export function canRemoveTask(
  wobba: { id: string } | null | undefined,
  status: DaemonCapabilityStatus,
  { kind }: Pick<TaskRow, 'kind'>,
): boolean {
  return Boolean(wobba?.id) && status === 'supported' && kind === 'item';
}

/** The text that asks the user to confirm the removal. */
export function removeBody({ threads, cards }: Pick<TaskRow, 'threads' | 'cards'>): string {
  const running = threads.filter(({ state }) => state === 'running').length;
  const open = cards.filter((card) => card.open).length;
  return [
    running > 0 && t('i18nSession.taskRemoveStops', { count: running }),
    open > 0 && t('i18nSession.taskRemoveWithdraws', { count: open }),
    t('i18nSession.taskRemoveIrreversible'),
  ]
    .filter(Boolean)
    .join('\n');
}

/** The id under which the machine knows the item. */
export function todoIdOfTask(taskId: string): string {
  return taskId.replace(/^item:/, '');
}
