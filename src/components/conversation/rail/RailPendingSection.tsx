import { dockStyles } from '@/components/decisions/dockStyles';
import { useOpenRequests } from '@/components/decisions/useOpenRequests';
import { WobbaPendingCards } from '@/components/decisions/WobbaPendingCards';
import { usePendingCount } from '@/components/decisions/WobbaPendingEntry';
import { Text } from '@/components/ui/Text';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { Section } from './RailSection';

/** What waits for the user in a conversation. A persona's main one always has it: that is where one looks. */
export function RailPendingSection({ sessionId }: { sessionId: string }) {
  const isPersona = !!useWobbaForMainThread(sessionId);
  const machineId = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.machineId);
  // A persona's cards may come from any machine on which it works.
  const sourceMachineId = machineId || (isPersona ? undefined : null);
  const cardCount = usePendingCount(sessionId, sourceMachineId);
  // These stand in the conversation itself, above its composer.
  const { count: requestCount } = useOpenRequests(sessionId);
  if (!isPersona && cardCount === 0) return null;
  return (
    <Section
      title={t('i18nOther.pending')}
      icon="file-tray-outline"
      trailing={cardCount + requestCount}
      trailingTestID="session-rail-pending-count"
      testID="session-rail-pending"
    >
      {cardCount === 0 && requestCount > 0 ? (
        <Text style={dockStyles.hint}>{t('i18nFinal.threadWaiting')}</Text>
      ) : (
        <WobbaPendingCards
          wobbaId={sessionId}
          sourceMachineId={sourceMachineId}
          quoteSessionId={sessionId}
          dense
        />
      )}
    </Section>
  );
}
