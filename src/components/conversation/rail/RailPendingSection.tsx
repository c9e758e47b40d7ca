import { WobbaPendingCards } from '@/components/decisions/WobbaPendingCards';
import { usePendingCount } from '@/components/decisions/WobbaPendingEntry';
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
  const count = usePendingCount(sessionId, sourceMachineId);
  if (!isPersona && count === 0) return null;
  return (
    <Section
      title={t('i18nOther.pending')}
      icon="file-tray-outline"
      trailing={count}
      trailingTestID="session-rail-pending-count"
      testID="session-rail-pending"
    >
      <WobbaPendingCards
        wobbaId={sessionId}
        sourceMachineId={sourceMachineId}
        quoteSessionId={sessionId}
        dense
      />
    </Section>
  );
}
