/** The conversations in which the user wrote last, by day. */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { VirtualList } from '@/components/ui/VirtualList';
import { useNavigateToSession } from '@/components/wobba/useNavigateToSession';
import { getSessionAvatarId, getSessionName, getSessionSubtitle } from '@/sync/session/sessionPresentation';
import { shouldShowThreadInHistory } from '@/sync/session/threadSurface';
import { useAllSessions } from '@/sync/store/sessionHooks';
import type { Session } from '@/sync/store/types';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { groupSessionsByDate } from './sessionGroups';

export function SessionHistory() {
  const { bottom } = useSafeAreaInsets();
  const openSession = useNavigateToSession();
  const rows = groupSessionsByDate(useAllSessions().filter(shouldShowThreadInHistory));
  return (
    <View style={styles.page}>
      {rows.length === 0 ? (
        <CenteredNotice icon="time-outline" hint={t('sessionHistory.empty')} />
      ) : (
        <VirtualList
          rows={rows}
          keyOf={(row) => (row.type === 'session' ? `session-${row.session.id}` : `date-${row.date}`)}
          kindOf={({ type }) => type}
          renderRow={(row) => (
            <ContentColumn>
              {row.type === 'session' ? (
                <SessionCard {...row} onPress={() => openSession(row.session.id)} />
              ) : (
                <Text accessibilityRole="header" style={styles.date}>
                  {row.date}
                </Text>
              )}
            </ContentColumn>
          )}
          estimatedRowHeight={72}
          header={<View style={styles.top} />}
          footer={<View style={{ height: bottom + ui.space[4] }} />}
          testID="session-history"
        />
      )}
    </View>
  );
}

function SessionCard({
  session,
  isFirst,
  isLast,
  onPress,
}: {
  session: Session;
  isFirst: boolean;
  isLast: boolean;
  onPress: () => void;
}) {
  return (
    <PlainPressable
      feedback="fill"
      onPress={onPress}
      style={[styles.card, isFirst && styles.first, isLast ? styles.last : styles.divided]}
      testID="history-session"
    >
      <Avatar id={getSessionAvatarId(session)} size={48} />
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.name}>
          {getSessionName(session)}
        </Text>
        <Text numberOfLines={1} style={styles.subtitle}>
          {getSessionSubtitle(session)}
        </Text>
      </View>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  top: { height: ui.space[2] },
  date: {
    ...ui.type.bodySmall,
    ...semiBoldText(),
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[2],
    color: theme.colors.groupped.sectionTitle,
  },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[3],
    backgroundColor: theme.colors.groupped.card,
  },
  first: { borderTopLeftRadius: ui.radius.card, borderTopRightRadius: ui.radius.card },
  last: {
    marginBottom: ui.space[3],
    borderBottomLeftRadius: ui.radius.card,
    borderBottomRightRadius: ui.radius.card,
  },
  divided: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: theme.colors.divider },
  words: { flex: 1, minWidth: 0 },
  name: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  subtitle: { ...ui.type.secondary, color: theme.colors.textSecondary },
}));
