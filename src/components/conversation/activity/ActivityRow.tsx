import type { MemoryActivityItem } from '@/sync/personas/memory/memoryRecords';
import { t } from '@/text';
import { formatTimeOrDay } from '@/text/formatMoment';
import { clockTime } from '@/utils/clockTime';
import { ACTIVITY_KIND_ICON, DetailRow, type DetailRowProps, useStatusColor } from '../detail/detailParts';

export type ActivityRowProps = Pick<DetailRowProps, 'showDivider'> & {
  item: MemoryActivityItem;
  /** Shows the day as well, for lists that aren't grouped by day. */
  withDay?: boolean;
  onOpen: (item: MemoryActivityItem) => void;
};

/** An activity of a persona or one of its threads. */
export function ActivityRow({ item, withDay = false, onOpen, ...inGroup }: ActivityRowProps) {
  const { kind, title, summary, atMs } = item;
  return (
    <DetailRow
      {...inGroup}
      icon={ACTIVITY_KIND_ICON[kind]}
      iconColor={useStatusColor(item.status)}
      title={
        kind === 'thread'
          ? t('i18nWobba.threadReportTitle', { title: title || t('i18nFinal.thread') })
          : title
      }
      summary={summary}
      meta={withDay ? formatTimeOrDay(atMs) : clockTime(new Date(atMs))}
      onPress={() => onOpen(item)}
      testID="activity-entry"
    />
  );
}
