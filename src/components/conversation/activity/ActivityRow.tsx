import { timeLabel } from '@/sync/personas/activity/dayLabels';
import type { MemoryActivityItem } from '@/sync/personas/memory/memoryRecords';
import { t } from '@/text';
import { ACTIVITY_KIND_ICON, Row, useStatusColor } from '../detail/detailParts';

export type ActivityRowProps = { item: MemoryActivityItem; onOpen: (item: MemoryActivityItem) => void };

/** Something that a persona or one of its threads has done. */
export function ActivityRow({ item, onOpen }: ActivityRowProps) {
  const { kind, title, summary, atMs } = item;
  return (
    <Row
      icon={ACTIVITY_KIND_ICON[kind]}
      iconColor={useStatusColor(item.status)}
      title={kind === 'thread' ? t('i18nWobba.threadReportTitle', { title }) : title}
      summary={summary}
      meta={timeLabel(atMs)}
      onPress={() => onOpen(item)}
      testID="activity-entry"
    />
  );
}
