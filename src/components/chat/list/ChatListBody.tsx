/** Puts a chat list together: its rows between header and footer, and the controls that float over them. */
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { createRowVisibilityStore } from '@/components/media/rowVisibilityStore';
import { SlotItemTarget } from '@/components/plugins/slots/SlotItemTarget';
import { WobbaColumnWidthProvider } from '@/components/ui/bubble/WobbaBubble';
import { LongRequestContext } from '@/components/ui/request/longRequest';
import { UnfoldingContext } from '@/components/ui/unfolding';
import { useWobbaGlassTopInset } from '@/components/wobba/glassTopInset';
import { useHeaderHeight } from '@/hooks/useDeviceClass';
import { isKeyboardOpen } from '@/platform/softKeyboard';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { useSetting } from '@/sync/store/settingsHooks';
import { useStorage } from '@/sync/store/storage';
import {
  useSessionChatItems,
  useSessionTimeline,
  useSessionTurnFinalAgentTextIds,
} from '@/sync/store/transcriptHooks';
import { interactionRequestId } from '@/sync/transcript/items/interactionRequests';
import type { ToolGroupItem } from '@/sync/transcript/items/toolGroup';
import { CHAT_LIST_DISABLE_VIRTUALIZATION } from '@/sync/transcript/transcriptLimits';
import { releaseToolGroupDetails } from '@/sync/transcriptLoader/toolGroupDetails';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { conversationState } from '../conversationState';
import { useIsCompactDisplay } from '../displayMode';
import { SettlingStream } from '../live/WhenSettled';
import { AgentNameContext, agentNameOf } from '../speaker';
import { buildChatRows, isToolGroupItem } from './buildChatRows';
import { BottomEdge, CollapseGroupBar, ScrollToBottomButton, SyncingBanner } from './ChatListFloating';
import { ChatListFooterArea } from './ChatListFooter';
import { type ChatAncestry, ChatListHeader } from './ChatListHeader';
import { ChatRowView } from './ChatRowView';
import { ChatScroller } from './ChatScroller';
import { type ChatRow, isLiveTailSentinel, rowAfterGap } from './chatRows';
import { ListNote } from './ListNotes';
import { useChatListActions } from './useChatListActions';
import { useChatScrollEngine } from './useChatScrollEngine';
import { useCollapseBar } from './useCollapseBar';

/** While the list follows its end, this many of the newest rows count as visible before it has reported any. */
const TAIL_ROWS_SEEN = 12;
const WIDTH_TOLERANCE_PX = 0.5;

type ChatListBodyProps = ChatAncestry & {
  sessionId: string;
  metadata: Metadata | null;
  machineId: string | null;
};

/**
 * The session must not change while the list is mounted. The component is not wrapped in `memo`, under which React 19.2
 * keeps the effect events of the jump from the first render.
 */
export function ChatListBody({ sessionId, metadata, machineId, ...ancestry }: ChatListBodyProps) {
  const timeline = useSessionTimeline(sessionId);
  const { messages } = timeline;
  const chatItems = useSessionChatItems(sessionId);
  const turnFinalIds = useSessionTurnFinalAgentTextIds(sessionId);
  const compact = useIsCompactDisplay(sessionId);
  const agentName = useWobbaStore((personas) => agentNameOf(sessionId, personas));
  const snapshot = metadata?.contextSnapshot;
  // Memoised by hand, since effects depend on the rows.
  const { rows, inheritedIds } = useMemo(
    () => buildChatRows({ messages, chatItems, snapshot, compact }),
    [messages, chatItems, snapshot, compact],
  );

  const gapRowId = useStorage((state) => rowAfterGap(state.sessionMessages.get(sessionId)));

  const { engine, startsAtTail, startPlace, isFarFromTail, isLoadingNewer, highlightedRowId } =
    useChatScrollEngine(sessionId, rows, timeline);
  // Passed as `engine.attach`, it would make the compiler treat the whole engine as a ref, and skip this component.
  const { attach: attachScroller } = engine;
  const { actions, pendingForkId, pendingResendId, openSlotItem, closeSlotItem } = useChatListActions(
    sessionId,
    machineId,
    metadata?.path,
  );

  const [visibility] = useState(() =>
    createRowVisibilityStore({ disableVirtualization: CHAT_LIST_DISABLE_VIRTUALIZATION }),
  );
  useEffect(() => {
    if (engine.isFollowing()) visibility.setVisible(rows.slice(-TAIL_ROWS_SEEN).map(({ id }) => id));
  }, [engine, visibility, rows]);

  const area = useRef<View>(null);
  const { coveredTop, topSpace, isUnderGlass } = useTopSpace();
  const { columnWidth, noteLayout } = useColumnWidth();
  // Runs after the rows have rendered for that width.
  useLayoutEffect(() => {
    if (columnWidth !== null) engine.resized(columnWidth);
  }, [engine, columnWidth]);
  const { expandedIds, lastExpanded, toggleGroup } = useExpandedGroups(sessionId, rows, highlightedRowId);
  const collapseBar = useCollapseBar(area, lastExpanded?.id, coveredTop);

  /** The request in the footer whose start the list has shown. */
  const shownRequestId = useRef<string>(undefined);
  const showAsked = (requestId: string, heightPx: number) => {
    // The little room above a keyboard is for the answers.
    if (shownRequestId.current === requestId || isKeyboardOpen()) return;
    if (engine.readLast(heightPx + coveredTop)) shownRequestId.current = requestId;
  };
  const showRequest = (requestId: string, heightPx: number) => {
    const last = rows.findLast((row) => !isLiveTailSentinel(row));
    if (last?.kind !== 'tool-call') return;
    if (interactionRequestId(last.tool.name, last.tool.result, machineId ?? undefined) !== requestId) return;
    engine.readRow(last.id, heightPx + coveredTop);
  };

  const renderMessage = (row: ChatRow) => (
    <ChatRowView
      row={row}
      sessionId={sessionId}
      metadata={metadata}
      visibility={visibility}
      actions={inheritedIds.has(row.id) ? null : actions}
      endsTurn={turnFinalIds.has(row.id)}
      isPending={row.id === pendingForkId || row.id === pendingResendId}
      isHighlighted={row.id === highlightedRowId}
      isExpanded={expandedIds.has(row.id)}
      onToggle={toggleGroup}
      groupViews={collapseBar.views}
    />
  );
  const renderRow = (row: ChatRow) => (
    <>
      {row.id === gapRowId && (
        <View style={isLiveTailSentinel(row) && styles.aboveButton}>
          <ListNote loading={isLoadingNewer} text={t('chatList.moreFollow')} />
        </View>
      )}
      {/* What is written live comes after the messages that are missing. */}
      {(gapRowId === null || !isLiveTailSentinel(row)) && renderMessage(row)}
    </>
  );

  return (
    <View ref={area} collapsable={false} style={styles.area} onLayout={noteLayout}>
      <WobbaColumnWidthProvider width={columnWidth}>
        <AgentNameContext value={agentName}>
          <UnfoldingContext value={engine.readOn}>
            <LongRequestContext value={showRequest}>
              <SettlingStream sessionId={sessionId} onSettled={engine.rowsReplaced}>
                <ChatScroller
                  ref={attachScroller}
                  rows={rows}
                  renderRow={renderRow}
                  header={
                    <ChatListHeader
                      {...ancestry}
                      parentThreadId={snapshot?.visibleHistoryMaterialized ? null : ancestry.parentThreadId}
                      topSpace={topSpace}
                      machineId={machineId}
                      compact={compact}
                      hasOlderMessages={timeline.hasOlderMessages}
                      isLoadingOlder={timeline.isLoadingOlder}
                      onLoadOlder={engine.loadOlder}
                    />
                  }
                  footer={
                    <ChatListFooterArea
                      sessionId={sessionId}
                      notice={timeline.hasNewerMessages ? null : timeline.notice}
                      onRequest={showAsked}
                      onRequestEnd={engine.requestEnded}
                    />
                  }
                  startsAtTail={startsAtTail}
                  startPlace={startPlace}
                  isUnderGlass={isUnderGlass}
                  coveredTop={coveredTop}
                  onMoved={(metrics) => {
                    engine.moved(metrics);
                    collapseBar.listMoved();
                  }}
                  onStartReached={engine.startReached}
                  onRowsSeen={visibility.setVisible}
                />
              </SettlingStream>
            </LongRequestContext>
          </UnfoldingContext>
        </AgentNameContext>
      </WobbaColumnWidthProvider>
      {lastExpanded && collapseBar.isShown && (
        <CollapseGroupBar
          group={lastExpanded}
          top={coveredTop}
          onPress={() => {
            // What the reader sees is among the rows that are about to be removed.
            engine.showRow(lastExpanded.id);
            toggleGroup(lastExpanded, true);
          }}
        />
      )}
      <BottomEdge>
        <ScrollToBottomButton
          visible={isFarFromTail || timeline.hasNewerMessages}
          onPress={engine.jumpToLatest}
        />
        <SyncingBanner visible={timeline.isSyncing && messages.length > 0} />
      </BottomEdge>
      {openSlotItem && <SlotItemTarget open={openSlotItem} machineId={machineId} onClose={closeSlotItem} />}
    </View>
  );
}

/** Measures how much of the list's top lies under the page's header. */
function useTopSpace() {
  const glassInset = useWobbaGlassTopInset();
  const headerBottom = useHeaderHeight() + useSafeAreaInsets().top;
  const isUnderGlass = glassInset !== null;
  const coveredTop = glassInset ?? headerBottom;
  return { isUnderGlass, coveredTop, topSpace: coveredTop + ui.space[isUnderGlass ? 3 : 8] };
}

function useColumnWidth() {
  const [columnWidth, setColumnWidth] = useState<number | null>(null);
  const noteLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    const { width } = nativeEvent.layout;
    if (width > 0 && Math.abs(width - (columnWidth ?? 0)) > WIDTH_TOLERANCE_PX) setColumnWidth(width);
  };
  return { columnWidth, noteLayout };
}

/** @param foundId a row to which the user has jumped: steps that contain the message are expanded */
function useExpandedGroups(sessionId: string, rows: readonly ChatRow[], foundId: string | null) {
  const startExpanded = useSetting('viewInline');
  /** Messages that have left the rows keep their entries, in case they come back. */
  const [toggledIds, setToggledIds] = useState(() => conversationState(sessionId).toggledStepIds);
  useEffect(() => {
    conversationState(sessionId).toggledStepIds = toggledIds;
  }, [sessionId, toggledIds]);
  // Memoised by hand, since every row renders when this changes.
  const toggleGroup = useCallback(({ messages }: ToolGroupItem, isExpanded: boolean) => {
    const stepIds = new Set(messages.map(({ id }) => id));
    setToggledIds((ids) => {
      const others = ids.filter((id) => !stepIds.has(id));
      return others.length < ids.length ? others : [...ids, ...stepIds];
    });
    if (isExpanded) releaseToolGroupDetails();
  }, []);
  const groups = rows.filter(isToolGroupItem);
  const groupByStep = new Map(groups.flatMap((group) => group.messages.map(({ id }) => [id, group])));
  const toggled = new Set(toggledIds.flatMap((id) => groupByStep.get(id) ?? []));
  const expanded = startExpanded ? groups.filter((group) => !toggled.has(group)) : [...toggled];
  const [openedFor, setOpenedFor] = useState<string | null>(null);
  if (foundId !== openedFor) {
    setOpenedFor(foundId);
    const found = groups.find(({ id }) => id === foundId);
    if (found && !expanded.includes(found)) toggleGroup(found, false);
  }
  return { expandedIds: new Set(expanded.map(({ id }) => id)), lastExpanded: expanded.at(-1), toggleGroup };
}

const styles = StyleSheet.create({
  area: { flex: 1, minHeight: 0 },
  /** The button to the end would cover a note that stands last. */
  aboveButton: { paddingBottom: ui.control.default },
});
