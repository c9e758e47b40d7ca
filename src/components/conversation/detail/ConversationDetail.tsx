/** The detail panel of a conversation, with tabs for the agent's work, its files, and its settings. */
import { router } from 'expo-router';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { useIsCompactDisplay } from '@/components/chat/displayMode';
import { usePendingCount } from '@/components/decisions/WobbaPendingEntry';
import { useSessionWorkItemsData, useTasksFailure } from '@/components/tasks/useConversationTasks';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { onDemand } from '@/components/ui/onDemand';
import { useWindowControlInsets } from '@/components/ui/window/windowControlInsets';
import { markDreamsSeen } from '@/sync/personas/memory/memoryClient';
import type { MemoryActivityItem } from '@/sync/personas/memory/memoryRecords';
import { useProfileCapable } from '@/sync/personas/memory/useProfileCapability';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useSession } from '@/sync/store/sessionHooks';
import { useIsDataReady } from '@/sync/store/settingsHooks';
import type { Session } from '@/sync/store/types';
import { useWobbaWorkItems } from '@/sync/tasks/useWobbaWorkItems';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ConversationHeader, ProfileHeader } from './DetailHeaders';
import { CloseButton } from './detailParts';
import { type DetailsLanding, detailItemHref, newTaskHref, type ProgressViewMode } from './detailRoutes';
import {
  conversationDetailSections,
  type DetailFocus,
  type DetailSection,
  detailKindLabel,
  initialDetailSection,
} from './detailSections';
import { emitDetailsEvent } from './detailsEvents';
import { profileHeaderSides } from './profileHeaderInsets';
import { conversationSettingsTarget } from './settingsView';
import { TabBar } from './TabBar';
import { useLandCard } from './useLandCard';
import { WobbaDeleteButton, WobbaNewTaskButton } from './WobbaPanelButtons';

const ConversationOverview = onDemand(
  async () => (await import('./ConversationOverview')).ConversationOverview,
);
const ProgressTab = onDemand(async () => (await import('./ProgressTab')).ProgressTab);
const ActivityTab = onDemand(async () => (await import('../activity/ActivityTab')).ActivityTab);
const MemoryTab = onDemand(async () => (await import('../memory/MemoryTab')).MemoryTab);
const ScheduleTab = onDemand(async () => (await import('../plan/ScheduleTab')).ScheduleTab);
const DecisionsTab = onDemand(async () => (await import('../plan/DecisionsTab')).DecisionsTab);
const TodosTab = onDemand(async () => (await import('../plan/TodosTab')).TodosTab);
const SessionProducts = onDemand(async () => (await import('../products/SessionProducts')).SessionProducts);
const ConversationSettingsSection = onDemand(
  async () => (await import('../settings/ConversationSettingsSection')).ConversationSettingsSection,
);

export type ConversationDetailProps = {
  sessionId: string;
  /** Used while the session isn't loaded. */
  machineId?: string;
  /** Increases when the open panel is asked to show something else. It then returns to the requested tab. */
  visit?: number;
  initialSection?: string;
  initialFocus?: DetailFocus;
  /** This has no effect, since the list of tasks looks the same in both modes. */
  initialProgressViewMode?: ProgressViewMode;
  initialTaskLanding?: DetailsLanding;
  onClose: () => void;
};

export function ConversationDetail(props: ConversationDetailProps) {
  const { sessionId, onClose } = props;
  const session = useSession(sessionId);
  const wobba = useWobbaForMainThread(sessionId);
  const isReady = useIsDataReady();
  const isKnown = !!(session || wobba);

  // The panel closes when its conversation is deleted.
  const [wasKnown, setWasKnown] = useState(isKnown);
  if (isKnown && !wasKnown) setWasKnown(true);
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (wasKnown && !isKnown) close();
  }, [wasKnown, isKnown]);

  if (isKnown) return <ConversationDetailBody {...props} session={session} wobba={wobba} />;
  return (
    <>
      <ActionRow onClose={onClose} />
      {!isReady && <CenteredNotice />}
    </>
  );
}

function ConversationDetailBody({
  sessionId,
  machineId: machineHint,
  visit,
  initialSection,
  initialFocus,
  initialTaskLanding,
  onClose,
  session,
  wobba,
}: ConversationDetailProps & { session: Session | null; wobba: WobbaRecord | null }) {
  const { bottom } = useSafeAreaInsets();
  const metadata = session?.metadata;
  const machineId = metadata?.machineId || machineHint || '';
  const isWobbaMain = !!wobba;
  const profileCapable = useProfileCapable(machineId, isWobbaMain);
  const ofWobba = useWobbaWorkItems(machineId, wobba?.id);
  const tasksFailure = useTasksFailure(sessionId, machineId, wobba?.id);
  // The tabs don't change if a machine that supports work items fails to list them.
  const workItems = !wobba || ofWobba.mode !== 'legacy' || !!tasksFailure;
  const compact = useIsCompactDisplay(sessionId);

  const sections = conversationDetailSections({ isWobbaMain, profileCapable, workItems });
  const [tab, chooseTab] = useOpenTab(sections, {
    visit,
    requested: initialSection,
    focus: initialFocus,
    pendingCount: usePendingCount(sessionId, machineId || null),
  });

  const [repoKey, setRepoKey] = useState<string | null>(null);
  const ofSession = useSessionWorkItemsData(sessionId, machineId, !wobba && tab === 'progress');
  const tasks = wobba ? (ofWobba.mode === 'ok' ? ofWobba.data : null) : ofSession;
  useLandCard(sessionId, initialTaskLanding, tasks);

  const workdir = wobba?.workdir;
  useEffect(() => {
    if (profileCapable) void markDreamsSeen(machineId, workdir);
  }, [profileCapable, machineId, workdir]);

  const noteMove = () => emitDetailsEvent({ kind: 'navigate', sessionId });
  const openActivity = (item: MemoryActivityItem) =>
    router.push(detailItemHref(sessionId, { kind: 'activity', item }));

  const content = (): ReactNode => {
    switch (tab) {
      case 'progress':
        return tasks ? (
          <ProgressTab
            data={tasks}
            sessionId={sessionId}
            machineId={machineId}
            wobba={wobba}
            repoKey={repoKey}
            onRepoKey={setRepoKey}
          />
        ) : tasksFailure ? (
          <LoadErrorState error={tasksFailure.error} onRetry={tasksFailure.retry} />
        ) : (
          <CenteredNotice />
        );
      case 'overview':
        return session ? (
          <ConversationOverview
            session={session}
            isWobbaMain={isWobbaMain}
            compact={compact}
            onLeave={onClose}
          />
        ) : (
          <CenteredNotice hint={t('i18nWobba.conversationSyncing')} />
        );
      case 'activity':
        return (
          wobba && (
            <ActivityTab
              wobba={wobba}
              machineId={machineId}
              mainSessionId={sessionId}
              onOpen={openActivity}
            />
          )
        );
      case 'memory':
        return (
          wobba && (
            <MemoryTab
              wobba={wobba}
              machineId={machineId}
              showNotes={workItems}
              onOpenActivity={openActivity}
              onOpenTopic={(topic) => router.push(detailItemHref(sessionId, { kind: 'topic', topic }))}
            />
          )
        );
      case 'schedule':
        return wobba && <ScheduleTab wobba={wobba} machineId={machineId} />;
      case 'decisions':
        return <DecisionsTab sessionId={sessionId} machineId={machineId} />;
      case 'todos':
        return <TodosTab sessionId={sessionId} />;
      case 'products':
        return machineId ? (
          <SessionProducts sessionId={sessionId} machineId={machineId} />
        ) : (
          <CenteredNotice icon={null} hint={t('i18nWobba.noConnectedComputer')} />
        );
      case 'settings':
        return (
          <ConversationSettingsSection
            targetSessionId={conversationSettingsTarget(sessionId, metadata?.continuationChain, {
              chain: wobba?.continuationChain,
              tail: wobba?.mainThreadId,
            })}
            machineId={machineId || undefined}
            wobba={wobba}
            onOpenModelSettings={onClose}
          />
        );
    }
  };

  return (
    <>
      <ActionRow onClose={onClose}>
        {wobba && (
          <>
            <WobbaNewTaskButton
              wobba={wobba}
              machineId={machineId}
              onPress={() => {
                noteMove();
                router.push(newTaskHref(sessionId));
              }}
            />
            <WobbaDeleteButton wobba={wobba} machineId={machineId} onDeleted={onClose} />
          </>
        )}
      </ActionRow>
      {wobba ? (
        <ProfileHeader wobba={wobba} machineId={machineId} />
      ) : (
        session && (
          <ConversationHeader
            session={session}
            kindLabel={detailKindLabel({ agentKind: metadata?.agentKind, isWobbaMain })}
          />
        )
      )}
      <TabBar
        sections={sections}
        current={tab}
        onChange={(section) => {
          noteMove();
          chooseTab(section);
        }}
      />
      <View style={[styles.content, { paddingBottom: bottom }]}>{content()}</View>
    </>
  );
}

/**
 * The open tab. The panel returns to its initial tab when the list of tabs changes, for instance after the machine has
 * reported its capabilities.
 */
function useOpenTab(
  sections: readonly DetailSection[],
  opening: { visit?: number; requested?: string; focus?: DetailFocus; pendingCount: number },
): [DetailSection, (section: DetailSection) => void] {
  const { visit, requested, focus, pendingCount } = opening;
  const occasion = JSON.stringify([sections, visit, requested, focus]);
  const [chosen, setChosen] = useState<{ occasion: string; tab: DetailSection } | null>(null);
  const current =
    chosen?.occasion === occasion
      ? chosen
      : { occasion, tab: initialDetailSection(sections, requested, pendingCount, focus) };
  if (current !== chosen) setChosen(current);
  return [current.tab, (tab) => setChosen({ occasion, tab })];
}

function ActionRow({ onClose, children }: { onClose: () => void; children?: ReactNode }) {
  const { paddingLeft, paddingRight } = profileHeaderSides(useSafeAreaInsets());
  const controls = useWindowControlInsets({ atWindowLeft: false, atWindowRight: true });
  return (
    <View style={[styles.actions, { paddingLeft, paddingRight: paddingRight + controls.paddingRight }]}>
      <View style={styles.personaActions}>{children}</View>
      <CloseButton label={t('i18nWobba.close')} onPress={onClose} testID="detail-close" />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  actions: {
    // This row must cover the next one, which would otherwise take presses on the lower edge of its buttons.
    zIndex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingTop: ui.space[3],
  },
  personaActions: {
    flex: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    gap: ui.space[2],
  },
  content: { flex: 1, minHeight: 0, backgroundColor: theme.colors.groupped.background },
}));
