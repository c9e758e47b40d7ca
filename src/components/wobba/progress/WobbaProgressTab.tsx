/** A persona's current and past work: its tasks by what they need, or everything by project. */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { WobbaRetiredCards } from '@/components/decisions/WobbaRetiredCards';
import { Text } from '@/components/ui/Text';
import { TextButton } from '@/components/ui/TextButton';
import { idNamesFor } from '@/sync/personas/activity/readableIds';
import type { TouchedWorkspace, WobbaThread } from '@/sync/personas/wobbaRecords';
import { buildProgressWorkspaces } from '@/sync/personas/workspaces/progressWorkspaces';
import { extractTouchedWorkspacesFromMessages } from '@/sync/personas/workspaces/touchedWorkspaces';
import type { WorkItemPageViews } from '@/sync/tasks/workItemPages';
import { buildProgressModel, progressFocusTarget } from '@/sync/tasks/workItemProgress';
import type { WobbaWorkItemsResponse, WorkItemsSection } from '@/sync/tasks/workItemRecords';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { toggled } from '@/utils/toggled';
import { ProgressItems, useGroupFolding } from './ProgressItems';
import { ProgressWorkspacesSection } from './ProgressWorkspaces';
import { type ItemFocus, type ProgressScope, useMinuteClock } from './progressPieces';
import { finishedItems } from './progressTabModel';
import { BACK_TO_ITEMS, WORKSPACES_TITLE } from './workspaceTexts';

export type ProgressViewMode = 'items' | 'workspaces';

export type WobbaProgressTabProps = Omit<ProgressScope, 'names' | 'liveById' | 'wobbaThreadById' | 'now'> & {
  data: WobbaWorkItemsResponse;
  /** Further pages that were loaded in addition to `data`. */
  pages?: WorkItemPageViews;
  onLoadMore?: (section: WorkItemsSection) => void;
  /** "waiting" scrolls to the first request for the user, and any other text to the current work. */
  focus?: string | null;
  /** The tasks that are expanded at first. */
  initialExpanded?: readonly string[];
  initialViewMode?: ProgressViewMode;
  touchedWorkspaces?: readonly TouchedWorkspace[];
  wobbaThreads?: readonly WobbaThread[];
  /** The messages of the main conversation, which show further folders that the persona has worked in. */
  mainMessages?: readonly DisplayMessage[];
  wobbaWorkdir?: string | null;
  isDefaultWobba?: boolean;
  homeDir?: string | null;
};

export function WobbaProgressTab({
  data,
  pages,
  onLoadMore,
  focus = null,
  initialExpanded = [],
  initialViewMode,
  touchedWorkspaces,
  wobbaThreads = [],
  mainMessages,
  wobbaWorkdir,
  isDefaultWobba,
  homeDir,
  ...persona
}: WobbaProgressTabProps) {
  const now = useMinuteClock(persona.machineId);
  const storedCards = useDecisionDockStore(({ cards }) => cards);
  const model = buildProgressModel(data, now);
  const target = progressFocusTarget(model, focus);

  const [viewMode, setViewMode] = useViewMode(initialViewMode);
  const [expanded, toggleItem] = useExpandedItems(initialExpanded, target);
  const [wantedRepo, setWantedRepo] = useState<string | null>(null);
  const folding = useGroupFolding();

  const wobbaThreadById = new Map(
    wobbaThreads.flatMap((thread) =>
      [thread.threadId, ...(thread.aliasIds ?? [])].map((id) => [id, thread] as const),
    ),
  );
  const doneRows = finishedItems(pages?.done.rows);
  const { cards, itemRepoMap } = buildProgressWorkspaces({
    model,
    doneRows,
    historyRows: folding.showsHistory ? pages?.history.rows : undefined,
    wobbaThreads,
    wobbaThreadById,
    touchedWorkspaces,
    messageTouches: extractTouchedWorkspacesFromMessages(mainMessages, wobbaWorkdir, homeDir),
    wobbaWorkdir,
    isDefaultWobba,
    homeDir,
  });
  const repos = cards.filter(({ isGeneralFallback }) => !isGeneralFallback);
  const repo = repos.find(({ repoKey }) => repoKey === wantedRepo);

  const scope: ProgressScope = {
    ...persona,
    names: idNamesFor(data, storedCards),
    liveById: new Map(storedCards.map((card) => [card.id, card])),
    wobbaThreadById,
    now,
  };
  const [list, content, targetRef] = useScrollToTarget(
    viewMode === 'items' && target && `${focus} ${target}`,
  );
  const itemFocus: ItemFocus = { expanded, onToggleItem: toggleItem, target };

  return (
    <ScrollView
      ref={list}
      keyboardDismissMode="on-drag"
      keyboardShouldPersistTaps="handled"
      style={styles.page}
      testID="wobba-progress"
    >
      <View ref={content} style={styles.content}>
        {viewMode === 'items' ? (
          <ProgressItems
            {...scope}
            {...itemFocus}
            targetRef={targetRef}
            model={model}
            data={data}
            doneRows={doneRows}
            pages={pages}
            onLoadMore={onLoadMore}
            repos={repos}
            repoKey={repo?.repoKey ?? null}
            onRepoKey={setWantedRepo}
            itemRepoMap={itemRepoMap}
            folding={folding}
          />
        ) : (
          <>
            <View style={styles.header}>
              <Text role="heading" aria-level={2} style={styles.title}>
                {WORKSPACES_TITLE}
              </Text>
              <TextButton
                isLink
                label={BACK_TO_ITEMS}
                onPress={() => setViewMode('items')}
                testID="progress-back-to-items"
              />
            </View>
            <ProgressWorkspacesSection {...scope} {...itemFocus} cards={repo ? [repo] : cards} />
          </>
        )}
        <WobbaRetiredCards wobbaId={persona.mainSessionId} sourceMachineId={persona.machineId || null} />
      </View>
    </ScrollView>
  );
}

/** A change of `wished` overrides the user's choice. */
function useViewMode(wished: ProgressViewMode | undefined) {
  const [viewMode, setViewMode] = useState(wished ?? 'items');
  const [lastWish, setLastWish] = useState(wished);
  if (wished !== lastWish) {
    setLastWish(wished);
    if (wished) setViewMode(wished);
  }
  return [viewMode, setViewMode] as const;
}

/** The item that the page was opened for is expanded automatically. */
function useExpandedItems(initial: readonly string[], target: string | null) {
  const [expanded, setExpanded] = useState<ReadonlySet<string>>(new Set(initial));
  const [lastTarget, setLastTarget] = useState<string | null>(null);
  if (target !== lastTarget) {
    setLastTarget(target);
    if (target) setExpanded(new Set([...expanded, target]));
  }
  return [expanded, (todoId: string) => setExpanded(toggled(expanded, todoId))] as const;
}

/**
 * Scrolls to the item that the page was opened for, once for each request. Returns refs for the list, its
 * content and the item.
 */
function useScrollToTarget(request: string | false | null) {
  const list = useRef<ScrollView>(null);
  const content = useRef<View>(null);
  const target = useRef<View>(null);
  useEffect(() => {
    if (!request || !content.current) return;
    target.current?.measureLayout(content.current, (_x, y) =>
      list.current?.scrollTo({ y: Math.max(0, y - ui.space[2]), animated: false }),
    );
  }, [request]);
  return [list, content, target] as const;
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  content: {
    width: '100%',
    maxWidth: ui.content.reading,
    alignSelf: 'center',
    gap: ui.space[3],
    padding: ui.space[3],
  },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: ui.space[3] },
  title: { ...ui.type.heading, ...semiBoldText(), paddingHorizontal: ui.space[2], color: theme.colors.text },
}));
