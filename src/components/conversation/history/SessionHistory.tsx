/** Lists the conversations by the day on which the user last wrote in them. */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { OnceMachinesKnown } from '@/components/machines/OnceMachinesKnown';
import { useNavigateToSession } from '@/components/navigation/useNavigateToSession';
import { Avatar } from '@/components/ui/avatar/Avatar';
import { CardPart } from '@/components/ui/CardPart';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Item } from '@/components/ui/Item';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { SectionHeading } from '@/components/ui/SectionHeading';
import { VirtualList } from '@/components/ui/VirtualList';
import { getSessionAvatarId, getSessionName, getSessionSubtitle } from '@/sync/session/sessionPresentation';
import { shouldShowThreadInHistory } from '@/sync/session/threadSurface';
import { useAllSessions } from '@/sync/store/sessionHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { groupSessionsByDate } from './sessionGroups';

const AVATAR_SIZE = 48;

export function SessionHistory() {
  const { bottom } = useSafeAreaInsets();
  const openSession = useNavigateToSession();
  const rows = groupSessionsByDate(useAllSessions().filter(shouldShowThreadInHistory));
  return (
    <View style={styles.page}>
      {rows.length === 0 ? (
        <OnceMachinesKnown>
          <CenteredNotice icon="time-outline" title={t('sessionHistory.empty')} />
        </OnceMachinesKnown>
      ) : (
        <VirtualList
          rows={rows}
          keyOf={(row) => (row.type === 'session' ? `session-${row.session.id}` : `date-${row.date}`)}
          kindOf={({ type }) => type}
          renderRow={(row) => (
            <ContentColumn>
              {row.type === 'session' ? (
                <CardPart {...row}>
                  <Item
                    title={getSessionName(row.session)}
                    titleLines={1}
                    titleStyle={semiBoldText()}
                    subtitle={getSessionSubtitle(row.session)}
                    subtitleLines={1}
                    leftElement={<Avatar id={getSessionAvatarId(row.session)} size={AVATAR_SIZE} />}
                    leftElementSize={AVATAR_SIZE}
                    showChevron={false}
                    onPress={() => openSession(row.session.id)}
                    testID="history-session"
                  />
                </CardPart>
              ) : (
                <SectionHeading title={row.date} titleStyle={styles.day} />
              )}
            </ContentColumn>
          )}
          estimatedRowHeight={72}
          footer={<View style={{ height: bottom + ui.space[4] }} />}
          testID="session-history"
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  day: { ...semiBoldText(), textTransform: 'none' },
}));
