/** The floating header of a persona's conversation, with the actions of its buttons. */
import type { ReactNode } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { WobbaPendingEntry } from '@/components/decisions/WobbaPendingEntry';
import { GlassAction } from '@/components/ui/GlassSurface';
import { Icon } from '@/components/ui/icons/Icon';
import { headerArrangementFor, headerButtonsFor } from '@/components/ui/layout/computeLayout';
import { useContentWidth } from '@/components/ui/layout/contentWidth';
import { useWobbaDesktopShellState } from '@/components/wobba/desktop/desktopShellState';
import { useWobbaAvatarState } from '@/components/wobba/useWobbaAvatarState';
import { WobbaFaceStateContext } from '@/components/wobba/WobbaFace';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { hasBrowserPane } from '@/sync/browserPane/paneToggle';
import { useMachineSupportsSessionSearch } from '@/sync/personas/useMachineSupportsSessionSearch';
import { UNNAMED_WOBBA } from '@/sync/personas/wobbaRecords';
import { projectWobbaWorkdirLabel } from '@/sync/personas/workspaces/locationLabels';
import { t } from '@/text';
import { useHasRoomForContextRail } from '../body/useContextRail';
import { detailJump } from '../detail/detailSections';
import { WobbaPaneToggle } from '../header/BrowserPaneControls';
import { WobbaChatsPill, WobbaThreadsPanelPill } from '../header/DesktopPills';
import { WobbaHistorySearchAction } from '../header/HeaderActions';
import { useWobbaCall } from '../header/useWobbaCall';
import { WobbaGlassHeader } from '../header/WobbaGlassHeader';
import { WobbaGlassRight, WobbaMemoryAction } from '../header/WobbaGlassRight';
import { WobbaHeaderThreadStatus } from '../header/WobbaHeaderThreadStatus';
import type { ConversationPage } from './useConversationPage';

export function ConversationGlassHeader({
  page,
  title,
  leading,
  onBack,
  contentRight,
}: {
  page: ConversationPage;
  title: string;
  /** Replaces the back button on phones. */
  leading?: ReactNode;
  onBack: () => void;
  contentRight: number;
}) {
  const { sessionId, wobba, details, pendingCount, hasMemoryTab, memoryBadge } = page;
  const split = useIsTablet();
  const { collapsed } = useWobbaDesktopShellState();
  const openProfile = () =>
    details?.open(detailJump('avatar', pendingCount, hasMemoryTab && memoryBadge !== 'none'));
  const { actions, isEmpty, arrangement } = useActions(page, contentRight > 0);
  return (
    <WobbaFaceStateContext value={useWobbaAvatarState(wobba)}>
      <WobbaGlassHeader
        name={wobba?.name.trim() || title || UNNAMED_WOBBA}
        workdirLabel={wobba && projectWobbaWorkdirLabel(wobba, page.metadata?.homeDir)}
        color={wobba?.color}
        onProfilePress={details ? openProfile : undefined}
        alert={!!page.machineId && pendingCount > 0}
        memoryBadge={hasMemoryTab ? memoryBadge : 'none'}
        compact={!split}
        leading={split ? collapsed && <WobbaChatsPill /> : (leading ?? <BackAction onPress={onBack} />)}
        leadingIsGlass={split || !!leading}
        statusLine={
          <WobbaHeaderThreadStatus
            sessionId={sessionId}
            enabled
            onOpenDetail={(kind) => details?.open(detailJump(kind, 0), { dismissKeyboard: true })}
            onGlass={!split}
          />
        }
        right={actions}
        rightIsGlass={split && arrangement === 'row'}
        rightIsEmpty={isEmpty}
        contentRight={split ? contentRight : 0}
      />
    </WobbaFaceStateContext>
  );
}

function useActions({ sessionId, machineId, isLocal, details, ...page }: ConversationPage, hasRail: boolean) {
  const { colors } = useUnistyles().theme;
  const split = useIsTablet();
  const arrangement = headerArrangementFor(useContentWidth().density, split);
  const call = useWobbaCall(sessionId);
  const hasPane = isLocal && hasBrowserPane();
  const hasRoomForRail = useHasRoomForContextRail(sessionId);
  const { memoryPage } = page;
  const visibleButtons = headerButtonsFor({
    kind: 'wobba',
    local: hasPane,
    hasCall: !!call,
    // Otherwise, the memory is in the detail panel.
    hasMemory: !!memoryPage && page.lacksProfiles,
    pendingInHeader: !hasRail && !details,
    hasSearch: useMachineSupportsSessionSearch(machineId),
    split,
  }).filter((button) => button !== 'threads' || hasRoomForRail);
  const actions = visibleButtons.length > 0 && (
    <WobbaGlassRight
      visibleButtons={visibleButtons}
      arrangement={arrangement}
      pending={<WobbaPendingEntry sessionId={sessionId} machineId={machineId} />}
      paneToggle={<WobbaPaneToggle sessionId={sessionId} local={hasPane} />}
      memory={
        memoryPage && <WobbaMemoryAction onPress={() => memoryPage.show(true)} badge={page.memoryBadge} />
      }
      call={
        call && (
          <GlassAction label={t('i18nWobba.voiceCall')} onPress={call}>
            <Icon name="call-outline" size={19} color={colors.text} />
          </GlassAction>
        )
      }
      threadsPill={<WobbaThreadsPanelPill bare={arrangement === 'pill'} />}
      search={<WobbaHistorySearchAction machineId={machineId} />}
    />
  );
  // The pending entry stays mounted even if nothing is pending, since its sheet may be open.
  const isEmpty = page.pendingCount === 0 && visibleButtons.every((button) => button === 'pending');
  return { actions, isEmpty, arrangement };
}

function BackAction({ onPress }: { onPress: () => void }) {
  const { colors } = useUnistyles().theme;
  return (
    <GlassAction label={t('i18nWobba.back')} onPress={onPress} testID="chat-header-back">
      <Icon name="chevron-back" size={22} color={colors.text} />
    </GlassAction>
  );
}
