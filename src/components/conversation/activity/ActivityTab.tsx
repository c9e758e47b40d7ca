/** The activity of a persona and its threads: the threads that are running, and a timeline by day. */
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useHandoffCardsForSession } from '@/components/decisions/useDecisionViews';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { OnceThreadsKnown } from '@/components/wobba/ListFailure';
import { useNowOf } from '@/hooks/useNow';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { elapsedLabel, groupByDay, startOfDay } from '@/sync/personas/activity/dayLabels';
import {
  type LiveThreadEntry,
  reportsFromMessages,
  splitLiveThreads,
  startOfActivity,
  threadActivity,
} from '@/sync/personas/activity/threadActivity';
import { fetchMemoryActivity } from '@/sync/personas/memory/memoryClient';
import {
  ACTIVITY_STATUS_LABEL,
  type MemoryActivityItem,
  mergeActivity,
} from '@/sync/personas/memory/memoryRecords';
import { useWobbaThreads } from '@/sync/personas/useWobbas';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useSessionMessages } from '@/sync/store/transcriptHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import {
  ACTIVITY_KIND_ICON,
  CardColumn,
  DetailGroup,
  DetailRow,
  type DetailRowProps,
  useStatusColor,
} from '../detail/detailParts';
import { ActivityRow } from './ActivityRow';

export type ActivityTabProps = {
  wobba: WobbaRecord;
  machineId: string;
  mainSessionId: string;
  onOpen: (item: MemoryActivityItem) => void;
};

export function ActivityTab({ wobba, machineId, mainSessionId, onOpen }: ActivityTabProps) {
  const threads = useWobbaThreads(machineId, wobba.id);
  const { messages } = useSessionMessages(mainSessionId);
  const handoffs = useHandoffCardsForSession(mainSessionId, mainSessionId);
  const memory = useKeyedLoad(machineId && [machineId, wobba.workdir], () =>
    fetchMemoryActivity(machineId, wobba.workdir),
  );
  const now = useNowOf(machineId);

  const ofThreads = threadActivity(threads, reportsFromMessages(messages));
  const { live, timeline } = splitLiveThreads(
    mergeActivity(ofThreads, memory.data ?? []),
    new Set(handoffs.flatMap(({ sessionId }) => sessionId || [])),
  );
  const days = groupByDay(timeline, startOfDay(now));
  const isEmpty = live.length === 0 && days.length === 0;

  if (isEmpty && memory.loading && !memory.error) return <CenteredNotice />;
  return (
    <ScreenScroll contentContainerStyle={styles.page} testID="activity-tab">
      {memory.error && (
        <CardColumn style={styles.failure}>
          <LoadErrorState
            variant="banner"
            error={memory.error}
            onRetry={memory.reload}
            retrying={memory.loading}
            humanMessage={t('i18nWobba.memoryPluginUnavailable')}
          />
        </CardColumn>
      )}
      {live.length > 0 && (
        <DetailGroup title={t('i18nWobba.activityCount', { count: live.length })}>
          {live.map((entry) => (
            <LiveRow
              key={entry.item.id}
              entry={entry}
              elapsed={elapsedLabel(startOfActivity(entry.item), now)}
              onOpen={onOpen}
            />
          ))}
        </DetailGroup>
      )}
      {isEmpty && !memory.error && (
        <OnceThreadsKnown machineId={machineId} wobbaId={wobba.id}>
          <CenteredNotice icon={null} hint={t('i18nWobba.noActivity')} />
        </OnceThreadsKnown>
      )}
      {days.map(({ label, items }) => (
        <DetailGroup key={label} title={label}>
          {items.map((item) => (
            <ActivityRow key={item.id} item={item} onOpen={onOpen} />
          ))}
        </DetailGroup>
      ))}
    </ScreenScroll>
  );
}

function LiveRow({
  entry: { item, handoff },
  elapsed,
  onOpen,
  ...inGroup
}: Pick<DetailRowProps, 'showDivider'> & {
  entry: LiveThreadEntry;
  elapsed: string;
  onOpen: (item: MemoryActivityItem) => void;
}) {
  const { warningCritical } = useUnistyles().theme.colors;
  const statusColor = useStatusColor(item.status);
  const { summary } = item;
  const title = item.title || t('i18nFinal.thread');
  return (
    <DetailRow
      {...inGroup}
      icon={handoff ? 'hand-right' : ACTIVITY_KIND_ICON.thread}
      iconColor={handoff ? warningCritical : statusColor}
      title={handoff ? t('i18nWobba.takeoverTitle', { title }) : title}
      summary={[ACTIVITY_STATUS_LABEL[item.status], elapsed, summary].filter(Boolean).join(' · ')}
      onPress={() => onOpen(item)}
      testID="activity-live"
    />
  );
}

const styles = StyleSheet.create({
  page: { paddingBottom: ui.space[6] },
  failure: { paddingTop: ui.space[4] },
});
