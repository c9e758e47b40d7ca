/** Shows a persona's main conversation, or the open one of its threads. Each instance belongs to one persona. */
import { useIsFocused } from 'expo-router';
import { type ReactElement, type ReactNode, use } from 'react';
import { View } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { useDecisionDockSync } from '@/attention/useCardSync';
import { WobbaShellContext } from '@/components/chat/displayMode';
import { ThreadSessionPage } from '@/components/conversation/page/ThreadSessionPage';
import { DiskPressureBanner } from '@/components/machines/disk/DiskPressureBanner';
import { useDiskHint } from '@/components/machines/disk/useDiskHint';
import { moveUser } from '@/components/navigation/backTrail';
import { useDismissPanels } from '@/components/navigation/navActions';
import { navigateToSettings } from '@/components/navigation/navigateToSettings';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { ScreenWaiting } from '@/components/ui/ScreenWaiting';
import { Text } from '@/components/ui/Text';
import { useWindowControlInsets } from '@/components/ui/window/windowControlInsets';
import { useHardwareBack } from '@/hooks/useHardwareBack';
import { useIsMachineAway, useMachinePresence } from '@/hooks/useOutage';
import { followCaughtBack } from '@/platform/caughtBack';
import { useWobbaMachineId, useWobbaThreads } from '@/sync/personas/useWobbas';
import { wobbaById } from '@/sync/personas/wobbaLookup';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { useSessionMessages } from '@/sync/store/transcriptHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { PhoneHomeDrawerContext } from './PhoneHomeDrawer';
import { PhoneWobbaDrawerButton } from './PhoneWobbaDrawerButton';
import { useShownWobba } from './useShownWobba';
import { useWobbaHomeOpen } from './useWobbaHomeOpen';
import { offlineBannerText } from './wobbaHomeSeed';

export function WobbaHomeBody({
  wobbaId,
  isRoot,
  notice,
}: {
  wobbaId: string | undefined;
  isRoot: boolean;
  /** Shown below the header unless there is a warning. */
  notice: ReactElement | false;
}) {
  const openDrawer = use(PhoneHomeDrawerContext);
  const machineId = useWobbaMachineId();
  const { seed, supported, snapshot, error, retry } = useWobbaHomeOpen(machineId, wobbaId);
  const wobba = useWobbaStore(({ wobbas }) => wobbaById(wobbas, seed.wobbaId));
  const threadId = useWobbaStore(({ openThread }) =>
    openThread?.wobbaId === seed.wobbaId ? openThread.threadId : null,
  );
  const mainThreadId = wobba?.mainThreadId || seed.mainThreadId;
  const isAway = useIsMachineAway(machineId);
  const hasDiskWarning = useDiskHint(machineId) !== null;

  useShownWobba({ machineId, wobbaId: seed.wobbaId, isRoot, supported });
  useWobbaThreads(machineId, seed.wobbaId);
  useDecisionDockSync();
  useHardwareBack(openDrawer && threadId && mainThreadId ? closeThread : null);

  const isFocused = useIsFocused();
  const dismissPanels = useDismissPanels();
  const leaveThread = () => {
    if (followCaughtBack()) return;
    closeThread();
    // The open panels belong to the thread.
    if (!isFocused) dismissPanels();
  };

  if (error || !mainThreadId) {
    return (
      <StateFrame onOpenDrawer={openDrawer}>
        {notice}
        {error ? <LoadErrorState error={error} onRetry={retry} /> : <ScreenWaiting />}
      </StateFrame>
    );
  }

  // What is written in a thread waits for the computer, and the thread's page itself says that it is offline.
  const saysOffline = isAway && !threadId;
  const strip = (
    <>
      {saysOffline && <OfflineBand machineId={machineId} sessionId={mainThreadId} />}
      <DiskPressureBanner
        machineId={machineId}
        mainThreadId={mainThreadId}
        onOpenStorage={(id) => navigateToSettings('storage', { machineId: id })}
      >
        {notice}
      </DiskPressureBanner>
    </>
  );
  const persona = wobba ?? snapshot?.wobba;
  const page = threadId ? (
    <WobbaShellContext value={true}>
      <ThreadSessionPage
        key={threadId}
        id={threadId}
        onBack={leaveThread}
        statusStrip={openDrawer && strip}
      />
    </WobbaShellContext>
  ) : (
    <ThreadSessionPage
      key={mainThreadId}
      id={mainThreadId}
      wobbaName={persona?.name}
      readOnlyReason={isAway ? t('wobbaUi.offlineSend') : undefined}
      statusStrip={openDrawer && strip}
      headerLeading={
        // An empty view leaves out the back button in a wide window, where no screen lies beneath the home.
        openDrawer ? <PhoneWobbaDrawerButton mainThreadId={mainThreadId} onOpen={openDrawer} /> : <View />
      }
    />
  );
  if (openDrawer) return page;
  return <BelowStrip strip={(saysOffline || hasDiskWarning) && strip}>{page}</BelowStrip>;
}

/** In a wide window, the strip lies above the conversation's header, at the top of the window. */
function BelowStrip({ strip, children }: { strip: ReactNode; children: ReactNode }) {
  const insets = useSafeAreaInsets();
  const controls = useWindowControlInsets();
  return (
    <View style={styles.fill}>
      {strip && <View style={[controls, { paddingTop: insets.top }]}>{strip}</View>}
      <SafeAreaInsetsContext value={strip ? { ...insets, top: 0 } : insets}>{children}</SafeAreaInsetsContext>
    </View>
  );
}

function closeThread(): void {
  moveUser(() => {
    useWobbaStore.getState().setOpenThread(null);
    return 'none';
  });
}

/** On phones the drawer stays available, since it leads to other machines and accounts. */
function StateFrame({ onOpenDrawer, children }: { onOpenDrawer: (() => void) | null; children: ReactNode }) {
  const { top } = useSafeAreaInsets();
  return (
    <View style={styles.fill}>
      {onOpenDrawer && (
        <View style={[styles.stateBar, { paddingTop: top + ui.space[2] }]}>
          <PhoneWobbaDrawerButton onOpen={onOpenDrawer} />
        </View>
      )}
      {children}
    </View>
  );
}

function OfflineBand({ machineId, sessionId }: { machineId: string; sessionId: string }) {
  const { messages } = useSessionMessages(sessionId);
  const isUnknown = useMachinePresence(machineId) === 'unknown';
  return (
    <View role="status" style={styles.band} testID="home-offline">
      <ContentColumn padded={false}>
        <Text style={styles.bandText}>
          {isUnknown ? t('status.serverConnectionLost') : offlineBannerText(messages.length)}
        </Text>
      </ContentColumn>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  fill: { flex: 1 },
  stateBar: { alignItems: 'flex-start', paddingHorizontal: ui.space[4] },
  band: { paddingVertical: 6, backgroundColor: theme.colors.surfaceHighest },
  bandText: {
    fontSize: 13,
    lineHeight: 18,
    paddingHorizontal: ui.space[4],
    color: theme.colors.textSecondary,
  },
}));
