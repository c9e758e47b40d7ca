import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { MarkdownView } from '@/components/markdown/MarkdownView';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadedView } from '@/components/ui/LoadedView';
import { Text } from '@/components/ui/Text';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { dayAndTimeLabel } from '@/sync/personas/activity/dayLabels';
import { fetchMemoryPage } from '@/sync/personas/memory/memoryClient';
import { type MemoryTopic, stripFrontmatter } from '@/sync/personas/memory/memoryRecords';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { DetailSheet } from '../detail/DetailSheet';
import { topicPlaceLabel } from './topicPlaceLabel';

export type TopicDetailProps = {
  topic: MemoryTopic;
  machineId: string;
  projectDir: string | undefined;
  onClose: () => void;
};

/** A page of a persona's memory. */
export function TopicDetail({ topic, machineId, projectDir, onClose }: TopicDetailProps) {
  const { path, scope, title, mtimeMs } = topic;
  const page = useKeyedLoad(machineId && [machineId, path, scope, projectDir], () =>
    fetchMemoryPage(machineId, topic, projectDir),
  );
  return (
    <DetailSheet
      top={<Text style={styles.caption}>{topicPlaceLabel(topic)}</Text>}
      title={title}
      onClose={onClose}
      testID="topic-detail"
    >
      {!!mtimeMs && (
        <Text style={styles.caption}>{`${t('i18nWobba.updatedPrefix')}${dayAndTimeLabel(mtimeMs)}`}</Text>
      )}
      <LoadedView
        load={page}
        failureTitle={t('i18nWobba.pageUnreadable')}
        isEmpty={(text) => text === null}
        empty={<CenteredNotice icon={null} hint={t('i18nWobba.pageGone')} />}
      >
        {(text) => (
          <View>
            <MarkdownView markdown={stripFrontmatter(text ?? '')} />
          </View>
        )}
      </LoadedView>
    </DetailSheet>
  );
}

const styles = StyleSheet.create((theme) => ({
  caption: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
