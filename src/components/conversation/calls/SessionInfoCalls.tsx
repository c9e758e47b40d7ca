/** The voice calls with a persona, among the facts of its main conversation. */

import { useUnistyles } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon } from '@/components/ui/icons/Icon';
import { openConversation } from '@/components/wobba/useOpenConversation';
import { useLiveEnabled } from '@/live/useFeatureGates';
import { listCallRecords } from '@/sync/personas/texts/callRecords';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { useSessionTimeline } from '@/sync/store/transcriptHooks';
import { t } from '@/text';
import { clockTime } from '@/utils/clockTime';

const ICON_SIZE = 29;

export function SessionInfoCalls(props: { sessionId: string; machineId: string | null | undefined }) {
  const canCall = useLiveEnabled(props.machineId);
  const isMainThread = !!useWobbaForMainThread(props.sessionId);
  return canCall && isMainThread ? <CallHistory {...props} /> : null;
}

function CallHistory({ sessionId }: { sessionId: string }) {
  const { textSecondary } = useUnistyles().theme.colors;
  // The records are part of the conversation, which may not have been opened yet.
  const records = listCallRecords(useSessionTimeline(sessionId).messages);
  return (
    <ItemGroup title={t('i18nWobba.callHistory')}>
      {records.length === 0 && (
        <Item
          title={t('i18nWobba.noCalls')}
          icon={<Icon name="call-outline" size={ICON_SIZE} color={textSecondary} />}
        />
      )}
      {records.map(({ callSessionId, label, at, duration }) => (
        <Item
          key={callSessionId}
          title={label}
          subtitle={t('i18nWobba.callTime', { time: callHistoryTime(at), duration })}
          icon={<Icon name="call" size={ICON_SIZE} color={textSecondary} />}
          onPress={() => openConversation(callSessionId)}
        />
      ))}
    </ItemGroup>
  );
}

/** In local time, as "3/7 09:05" for the 7th of March. */
export function callHistoryTime(at: number): string {
  const date = new Date(at);
  return `${date.getMonth() + 1}/${date.getDate()} ${clockTime(date)}`;
}
