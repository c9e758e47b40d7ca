import { useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { fetchMemoryTopicGroupPage, fetchMemoryTopicSections } from '@/sync/personas/memory/memoryClient';
import {
  appendTopicRows,
  type MemoryTopicGroup,
  needsTopicFetch,
  TOPIC_GROUP_PAGE,
} from '@/sync/personas/memory/memoryRecords';

export type ShownTopicGroup = MemoryTopicGroup & {
  /** The maximum number of pages to show. Fewer may be loaded. */
  shown: number;
  /** The last attempt to load more pages has failed. */
  failed: boolean;
};

type TopicPages = { paged: boolean; groups: readonly ShownTopicGroup[] };

/** The pages of a persona's memory, in groups that load more pages on request. */
export function useTopicPages(machineId: string, projectDir: string | undefined) {
  const key = machineId && [machineId, projectDir];
  const topics = useKeyedLoad(key, async (): Promise<TopicPages> => {
    const { paged, groups } = await fetchMemoryTopicSections(machineId, projectDir);
    return {
      paged,
      groups: groups.map((group) => ({ ...group, shown: TOPIC_GROUP_PAGE, failed: false })),
    };
  });
  const loading = useAction({ key });

  const change = (name: string, by: (group: ShownTopicGroup) => Partial<ShownTopicGroup>) =>
    topics.update(({ paged, groups }) => ({
      paged,
      groups: groups.map((group) => (group.group === name ? { ...group, ...by(group) } : group)),
    }));

  const showMore = (group: ShownTopicGroup) => {
    if (!topics.data || loading.busy) return;
    const name = group.group;
    const shown = group.shown + TOPIC_GROUP_PAGE;
    if (!needsTopicFetch(topics.data, group, shown)) return change(name, () => ({ shown }));
    change(name, () => ({ failed: false }));
    void loading.run(() => fetchMemoryTopicGroupPage(machineId, projectDir, name, group.rows.length), {
      row: name,
      onDone: (added) => change(name, ({ rows }) => ({ rows: appendTopicRows(rows, added), shown })),
      onFailure: () => change(name, () => ({ failed: true })),
    });
  };

  return { topics, showMore, isLoadingMore: loading.isBusy };
}
