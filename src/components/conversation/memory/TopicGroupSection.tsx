import { MoreRow } from '@/components/ui/MoreRow';
import { type MemoryTopic, TOPIC_GROUP_PAGE, topicGroupLabel } from '@/sync/personas/memory/memoryRecords';
import { t } from '@/text';
import { DetailGroup, DetailRow } from '../detail/detailParts';
import type { ShownTopicGroup } from './useTopicPages';

export type TopicGroupSectionProps = {
  group: ShownTopicGroup;
  loading: boolean;
  onOpen: (topic: MemoryTopic) => void;
  onMore: () => void;
};

export function TopicGroupSection({ group, loading, onOpen, onMore }: TopicGroupSectionProps) {
  const rows = group.rows.slice(0, group.shown);
  const remaining = group.count - rows.length;
  return (
    <DetailGroup title={`${topicGroupLabel(group.group)} · ${group.count}`}>
      {rows.map((topic) => {
        const isShared = topic.scope === 'global';
        return (
          <DetailRow
            key={`${topic.scope}:${topic.path}`}
            icon={isShared ? 'globe-outline' : 'document-text-outline'}
            title={topic.title}
            summary={topic.description ?? undefined}
            meta={isShared ? t('i18nWobba.shared') : undefined}
            onPress={() => onOpen(topic)}
            testID="memory-topic"
          />
        );
      })}
      {remaining > 0 && (
        <MoreRow
          label={
            group.failed
              ? t('i18nWobba.loadRetry')
              : t('i18nWobba.moreTopics', { count: Math.min(remaining, TOPIC_GROUP_PAGE), remaining })
          }
          loading={loading}
          failed={group.failed}
          isLink
          onPress={onMore}
          testID="memory-more"
        />
      )}
    </DetailGroup>
  );
}
