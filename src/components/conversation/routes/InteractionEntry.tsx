/** The page of one request: from a link, a notification or its row in a conversation. */
import { router, useLocalSearchParams, useNavigation } from 'expo-router';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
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
import { Text } from '@/components/ui/Text';
import { TextButton } from '@/components/ui/TextButton';
import { isFramelessTopBar } from '@/components/ui/window/hostWindow';
import { useWindowControlInsets } from '@/components/ui/window/windowControlInsets';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { dragRegionProps } from '@/platform/desktopWindow';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** Between a focused field and the soft keyboard. */
const KEYBOARD_GAP = 96 + ui.space[6];

export function InteractionEntry() {
  const target = parseInteractionTarget(useLocalSearchParams());
  const { isAuthenticated, isLocalMode, credentials } = useAuth();
  const localMachineId = useLocalMachineId();
  if (!target) {
    return (
      <Page>
        <CenteredNotice icon={null} title={t('i18nLive.invalidLink')} />
      </Page>
    );
  }
  if (!isAuthenticated && !(isLocalMode && target.machineId === localMachineId)) {
    return (
      <BrowserAuthEntry title={t('i18nLive.signInContinue')} subtitle={t('i18nLive.signInInteraction')} />
    );
  }
  return (
    <Page title={t('i18nLive.awaitingConfirmation')}>
      <ReachedRequest target={target} userId={credentials?.userId ?? ''} />
    </Page>
  );
}

function Page({ title, children }: { title?: string; children: ReactNode }) {
  const { top } = useSafeAreaInsets();
  const controls = useWindowControlInsets();
  const canGoBack = useNavigation().canGoBack();
  return (
    <ScreenScroll
      keyboard
      bottomOffset={KEYBOARD_GAP}
      contentContainerStyle={[styles.page, { paddingTop: top + ui.space[4] }]}
      testID="interaction-request"
    >
      <ContentColumn style={styles.column}>
        <View style={[styles.head, controls]}>
          <View style={styles.words} {...(isFramelessTopBar() && dragRegionProps())}>
            {!!title && (
              <Text accessibilityRole="header" style={styles.title}>
                {title}
              </Text>
            )}
          </View>
          {canGoBack && (
            <TextButton
              label={t('common.back')}
              onPress={() => router.back()}
              style={styles.back}
              testID="interaction-back"
            />
          )}
        </View>
        {children}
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
      <CenteredNotice icon={null} hint={t('i18nLive.machineFailed', { error: reason })}>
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
  return <CenteredNotice icon={null} title={t('i18nLive.transportReady')} />;
}

const styles = StyleSheet.create((theme) => ({
  page: { paddingBottom: ui.space[6] },
  column: { flexGrow: 1, gap: ui.space[4] },
  head: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3], minHeight: ui.control.input },
  words: { flex: 1, minWidth: 0 },
  title: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  back: { alignSelf: 'center' },
}));
