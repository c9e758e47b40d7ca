import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { type MemoryTopic, TOPIC_GROUP_PAGE, topicGroupLabel } from '@/sync/personas/memory/memoryRecords';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Row, SectionLabel } from '../detail/detailParts';
import type { ShownTopicGroup } from './useTopicPages';

export type TopicGroupSectionProps = {
  group: ShownTopicGroup;
  loading: boolean;
  onOpen: (topic: MemoryTopic) => void;
  onMore: () => void;
};

export function TopicGroupSection({ group, loading, onOpen, onMore }: TopicGroupSectionProps) {
  const { colors } = useUnistyles().theme;
  const rows = group.rows.slice(0, group.shown);
  const remaining = group.count - rows.length;
  return (
    <View>
      <SectionLabel text={`${topicGroupLabel(group.group)} · ${group.count}`} />
      {rows.map((topic) => (
        <TopicRow key={`${topic.scope}:${topic.path}`} topic={topic} onPress={() => onOpen(topic)} />
      ))}
      {remaining > 0 && (
        <PlainPressable onPress={onMore} disabled={loading} style={styles.more} testID="memory-more">
          {loading && <ActivityIndicator size="small" color={colors.textSecondary} />}
          <Text style={[styles.moreText, { color: group.failed ? colors.warningCritical : colors.textLink }]}>
            {group.failed
              ? t('i18nWobba.loadRetry')
              : t('i18nWobba.moreTopics', { count: Math.min(remaining, TOPIC_GROUP_PAGE), remaining })}
          </Text>
        </PlainPressable>
      )}
    </View>
  );
}

function TopicRow({ topic, onPress }: { topic: MemoryTopic; onPress: () => void }) {
  const isShared = topic.scope === 'global';
  return (
    <Row
      icon={isShared ? 'globe-outline' : 'document-text-outline'}
      iconColor={useUnistyles().theme.colors.textSecondary}
      title={topic.title}
      summary={topic.description ?? undefined}
      meta={isShared ? t('i18nWobba.shared') : undefined}
      onPress={onPress}
      testID="memory-topic"
    />
  );
}

const styles = StyleSheet.create({
  more: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    minHeight: ui.control.default,
    paddingHorizontal: ui.space[3],
  },
  moreText: ui.type.secondary,
});
