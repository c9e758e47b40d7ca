/** Summarises the marks of collapsed threads: how many wait for the user, and whether there is something new. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { groupUnreadKey } from '@/sync/personas/unreadMarks';
import { useGroupUnread } from '@/sync/personas/useUnreadMarks';
import type { WobbaThread } from '@/sync/personas/wobbaRecords';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { UnreadDot } from '../RailRow';
import { WaitingCount } from '../WobbaAvatar';

/**
 * Counts the threads by their status alone, whereas `WaitingThreads` takes its number from
 * `useThreadsBadge`. With `inWords`, the words replace the badge only above zero: a count of 0
 * still goes to `WaitingCount`, so the text is never written for nothing.
 */
export function HiddenThreadMarks({
  threads,
  inWords = false,
}: {
  threads: readonly WobbaThread[];
  /** Whether there is room to say what the number counts. */
  inWords?: boolean;
}) {
  // The hook gets one key made from all the ids, not the mapped array, which is a new object in
  // every render.
  const hasUnread = useGroupUnread(groupUnreadKey(threads.map(({ threadId }) => threadId)));
  // Threads with the statuses waiting, waiting and any other one give 2.
  const count = threads.filter(({ status }) => status === 'waiting').length;
  return (
    <View style={styles.marks}>
      {inWords && count > 0 ? (
        <Text numberOfLines={1} style={styles.words}>
          {t('i18nWobba.pendingCount', { count })}
        </Text>
      ) : (
        <WaitingCount badge={{ count, tone: 'active', ring: false }} />
      )}
      <UnreadDot hasUnread={hasUnread} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  marks: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], flexShrink: 1 },
  words: { ...ui.type.caption, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
}));
