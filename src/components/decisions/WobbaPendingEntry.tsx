/** The way from a conversation's header to the cards that wait in it. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { awaitingCount } from '@/attention/decisionViews';
import { CountBadge } from '@/components/ui/CountBadge';
import { IconButton } from '@/components/ui/IconButton';
import { afterFirstScreen } from '@/components/ui/onDemand';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { t } from '@/text';
import { useDecisionView, useRequestsElsewhere } from './useDecisionViews';

const WobbaPendingSheet = afterFirstScreen(
  async () => (await import('./WobbaPendingSheet')).WobbaPendingSheet,
);

/**
 * How much waits for the user in a conversation's list, which leaves out the requests that stand in the conversation itself.
 * @param sourceMachineId absent for the cards of every machine; null while the machine isn't known
 */
export function usePendingCount(sessionId: string, sourceMachineId?: string | null): number {
  return awaitingCount(useDecisionView(sessionId, sourceMachineId)) + useRequestsElsewhere(sessionId).length;
}

export function WobbaPendingEntry({
  sessionId,
  machineId,
}: {
  sessionId: string;
  machineId?: string | null;
}) {
  const { theme } = useUnistyles();
  const [isOpen, setIsOpen] = useState(false);
  // A persona's cards may come from any machine on which it works.
  const isPersona = useWobbaForMainThread(sessionId) !== null;
  const sourceMachineId = machineId || (isPersona ? undefined : null);
  const count = usePendingCount(sessionId, sourceMachineId);
  // The sheet stays while it is open, also when its last card was answered.
  if (count === 0 && !isOpen) return null;
  return (
    <>
      <IconButton
        icon="file-tray-outline"
        label={t('i18nWobba.pendingCount', { count })}
        color={theme.colors.header.tint}
        hitSlop={12}
        onPress={() => setIsOpen(true)}
        testID="pending-entry"
      >
        <View style={styles.badge}>
          <CountBadge count={count} urgent />
        </View>
      </IconButton>
      <WobbaPendingSheet
        sessionId={sessionId}
        sourceMachineId={sourceMachineId}
        isOpen={isOpen}
        onClose={() => setIsOpen(false)}
      />
    </>
  );
}

const styles = StyleSheet.create({ badge: { position: 'absolute', top: -2, right: -4 } });
