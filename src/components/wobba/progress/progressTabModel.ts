/** Determines what each group in the items view of a persona's progress shows. */
import {
  PROGRESS_GROUP_ORDER,
  type ProgressGroupId,
  type ProgressItem,
  type ProgressModel,
} from '@/sync/tasks/workItemProgress';
import type { WobbaWorkItem } from '@/sync/tasks/workItemRecords';
import { effectiveDisplay } from '@/sync/tasks/workItemState';

export type ProgressSection = {
  id: ProgressGroupId;
  /** Counts all items, including those that the project filter hides or that haven't loaded yet. */
  count: number;
  items: readonly ProgressItem[];
};

export function progressSections({
  model: { groups, orphanCards },
  doneTotal,
  doneRows,
  repoKey,
  itemRepoMap,
}: {
  model: Pick<ProgressModel, 'groups' | 'orphanCards'>;
  doneTotal: number;
  /** Finished tasks that the model doesn't contain. */
  doneRows: readonly ProgressItem[];
  /** The chosen project; null for all. */
  repoKey: string | null;
  itemRepoMap: ReadonlyMap<string, ReadonlySet<string>>;
}): ProgressSection[] {
  const countOf = (id: ProgressGroupId, loaded: number) => {
    if (id === 'done') return Math.max(doneTotal, loaded);
    return id === 'needs_you' ? loaded + orphanCards.length : loaded;
  };
  return PROGRESS_GROUP_ORDER.flatMap((id) => {
    const listed = groups.find((group) => group.id === id)?.items ?? [];
    const all = id === 'done' ? [...listed, ...doneRows] : listed;
    const count = countOf(id, all.length);
    if (repoKey === null) return count > 0 ? [{ id, count, items: all }] : [];
    const items = all.filter(({ item }) => itemRepoMap.get(item.todoId)?.has(repoKey));
    // Cards without a task have no project either, so every filter shows them.
    const hasOrphans = id === 'needs_you' && orphanCards.length > 0;
    return items.length > 0 || hasOrphans ? [{ id, count, items }] : [];
  });
}

/** Converts finished tasks to the model's items. */
export function finishedItems(rows: readonly WobbaWorkItem[] = []): ProgressItem[] {
  return rows.map((item) => ({ item, display: effectiveDisplay(item), group: 'done', openCards: [] }));
}

/** Whether any work belongs to no task. Open cards don't count, since they are listed with what needs the user. */
export function hasUnlinkedWork({ unlinked }: Pick<ProgressModel, 'unlinked'>): boolean {
  const { threads, cards, closedCount } = unlinked;
  return threads.length > 0 || cards.some(({ open }) => !open) || closedCount > 0;
}
