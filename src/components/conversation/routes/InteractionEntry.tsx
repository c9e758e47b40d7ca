/** The page of one request: from a link, a notification or its row in a conversation. */
import { useLocalSearchParams } from 'expo-router';
import { StyleSheet } from 'react-native-unistyles';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { type InteractionTarget, parseInteractionTarget } from '@/attention/interactionLinks';
import { connectInteractionTarget } from '@/attention/interactionProbe';
import { useAuth } from '@/auth/AuthContext';
import { InteractionRequest } from '@/components/decisions/InteractionRequest';
import { BrowserAuthEntry } from '@/components/signIn/BrowserAuthEntry';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { ui } from '@/theme/sizeTokens';

/** Between a focused field and the soft keyboard. */
const KEYBOARD_GAP = 96 + ui.space[6];

export function InteractionEntry() {
  const target = parseInteractionTarget(useLocalSearchParams());
  const { isAuthenticated, isLocalMode, credentials } = useAuth();
  const localMachineId = useLocalMachineId();
  if (!target) return <CenteredNotice icon="link-outline" title={t('i18nLive.invalidLink')} />;
  if (!isAuthenticated && !(isLocalMode && target.machineId === localMachineId)) {
    return (
      <BrowserAuthEntry title={t('i18nLive.signInContinue')} subtitle={t('i18nLive.signInInteraction')} />
    );
  }
  return (
    <ScreenScroll
      keyboard
      bottomOffset={KEYBOARD_GAP}
      contentContainerStyle={styles.page}
      testID="interaction-request"
    >
      <ContentColumn style={styles.column}>
        <ReachedRequest target={target} userId={credentials?.userId ?? ''} />
      </ContentColumn>
    </ScreenScroll>
  );
}

function ReachedRequest({ target, userId }: { target: InteractionTarget; userId: string }) {
  const { machineId, requestId = '' } = target;
  const { error, loadedOnce, reload } = useKeyedLoad(
    [machineId, requestId, userId],
    () => connectInteractionTarget(target),
    { deadlineMs: null },
  );
  // Whoever comes from the conversation need not wait for the machine to see what it asks.
  const isKnown = useDecisionDockStore(({ cards }) =>
    cards.some(({ id, sourceMachineId }) => id === requestId && sourceMachineId === machineId),
  );

  if (error) {
    const reason = failureWords(error) || t('i18nLive.connectionFailed');
    return (
      <CenteredNotice icon="cloud-offline-outline" hint={t('i18nLive.machineFailed', { error: reason })}>
        <Button
          label={t('i18nLive.retryConnection')}
          variant="secondary"
          action={reload}
          testID="interaction-reconnect"
        />
      </CenteredNotice>
    );
  }
  if (!loadedOnce && !isKnown) return <CenteredNotice hint={t('i18nLive.connectingMachine')} />;
  if (requestId) return <InteractionRequest target={{ machineId, requestId }} />;
  return <CenteredNotice icon="checkmark-circle-outline" title={t('i18nLive.transportReady')} />;
}

const styles = StyleSheet.create({
  page: { paddingVertical: ui.space[6] },
  column: { flexGrow: 1 },
});
