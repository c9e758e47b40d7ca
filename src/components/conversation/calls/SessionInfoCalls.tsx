/** The voice calls with a persona, in the overview of its main conversation. */

import { openConversation } from '@/components/navigation/useOpenConversation';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { useLiveEnabled } from '@/live/useFeatureGates';
import { listCallRecords } from '@/sync/personas/texts/callRecords';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { useSessionTimeline } from '@/sync/store/transcriptHooks';
import { t } from '@/text';
import { formatTimeOrMoment } from '@/text/formatMoment';

export function SessionInfoCalls(props: { sessionId: string; machineId: string | null | undefined }) {
  const canCall = useLiveEnabled(props.machineId);
  const isMainThread = !!useWobbaForMainThread(props.sessionId);
  return canCall && isMainThread ? <CallHistory {...props} /> : null;
}

function CallHistory({ sessionId }: { sessionId: string }) {
  // The records are messages of the conversation, of which only a part may be loaded.
  const { messages, isLoaded, hasOlderMessages, hasNewerMessages } = useSessionTimeline(sessionId);
  const records = listCallRecords(messages);
  const isComplete = isLoaded && !hasOlderMessages && !hasNewerMessages;
  if (records.length === 0 && !isComplete) return null;
  return (
    <ItemGroup title={t('i18nWobba.callHistory')}>
      {records.length === 0 && <Item title={t('i18nWobba.noCalls')} icon={<RowIcon name="call-outline" />} />}
      {records.map(({ callSessionId, label, at, duration }) => (
        <Item
          key={callSessionId}
          title={label}
          subtitle={t('i18nWobba.callTime', { time: formatTimeOrMoment(at), duration })}
          icon={<RowIcon name="call" />}
          onPress={() => openConversation(callSessionId)}
        />
      ))}
    </ItemGroup>
  );
}
