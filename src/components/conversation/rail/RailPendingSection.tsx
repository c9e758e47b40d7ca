import { useOpenRequests } from '@/components/decisions/useOpenRequests';
import { WobbaPendingCards } from '@/components/decisions/WobbaPendingCards';
import { usePendingCount } from '@/components/decisions/WobbaPendingEntry';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { Section } from './RailSection';

/**
 * Shows the cards that wait for the user in a conversation. A persona's main conversation always has this section, since
 * users look there.
 */
export function RailPendingSection({ sessionId }: { sessionId: string }) {
  const isPersona = useWobbaForMainThread(sessionId) !== null;
  const machineId = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.machineId);
  // A persona's cards may come from any machine on which it works.
  const sourceMachineId = machineId || (isPersona ? undefined : null);
  const cardCount = usePendingCount(sessionId, sourceMachineId);
  // Requests without a card show in the conversation itself. They are only counted here.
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
      {(cardCount > 0 || requestCount === 0) && (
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
