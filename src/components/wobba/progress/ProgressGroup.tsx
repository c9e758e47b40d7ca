/** The groups of the items view: tasks by what they need, and work that belongs to no task. */
import type { ReactNode, Ref } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { DisclosureRow } from '@/components/ui/DisclosureRow';
import { SectionHeading } from '@/components/ui/SectionHeading';
import { moreLabel } from '@/sync/tasks/taskTexts';
import type { PageView } from '@/sync/tasks/workItemPages';
import {
  type OrphanCard,
  type ProgressGroupId,
  type ProgressModel,
  UNLINKED_FOCUS,
} from '@/sync/tasks/workItemProgress';
import type { WorkItemThread } from '@/sync/tasks/workItemRecords';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { DecisionCardRow } from './DecisionCardRow';
import { fromThreadLabel, type ItemFocus, MoreButton, type ProgressScope } from './progressPieces';
import type { ProgressSection } from './progressTabModel';
import { ThreadRow } from './ThreadRow';
import { WorkItemCard } from './WorkItemCard';

export function ProgressGroup({
  id,
  count,
  items,
  orphanCards,
  collapsed,
  onToggle,
  more,
  expanded,
  onToggleItem,
  target,
  targetRef,
  ...scope
}: ProgressScope &
  ItemFocus &
  ProgressSection & {
    /** Attached to the item that the page was opened for. */
    targetRef: Ref<View>;
    /** Open cards that belong to no task. */
    orphanCards: readonly OrphanCard[];
    collapsed: boolean;
    onToggle: () => void;
    /** Shown below the items, such as a button that loads more. */
    more?: ReactNode;
  }) {
  const title = `${groupTitle(id)} · ${count}`;
  const needsYou = id === 'needs_you';
  return (
    <View style={styles.group} testID={`progress-group-${id}`}>
      {needsYou ? (
        <SectionHeading title={title} style={styles.heading} titleStyle={styles.urgent} />
      ) : (
        <DisclosureRow label={title} isOpen={!collapsed} onPress={onToggle} labelStyle={styles.title} />
      )}
      {needsYou && orphanCards.length > 0 && (
        <View ref={target === UNLINKED_FOCUS ? targetRef : undefined} style={styles.orphans}>
          {orphanCards.map(({ card, thread }) => (
            <DecisionCardRow
              key={card.cardId}
              {...scope}
              card={card}
              fromThread={fromThreadLabel(card, thread)}
            />
          ))}
        </View>
      )}
      {!collapsed &&
        items.map((progress) => {
          const { todoId } = progress.item;
          return (
            <WorkItemCard
              key={todoId}
              {...scope}
              ref={todoId === target ? targetRef : undefined}
              progress={progress}
              open={expanded.has(todoId)}
              focused={todoId === target}
              onToggle={() => onToggleItem(todoId)}
            />
          );
        })}
      {!collapsed && more}
    </View>
  );
}

export function UnlinkedSection({
  model: { unlinked, orphanCards },
  history,
  showsHistory,
  onToggleHistory,
  onLoadMore,
  ...scope
}: ProgressScope & {
  model: Pick<ProgressModel, 'unlinked' | 'orphanCards'>;
  /** The loaded pages of finished threads that the model doesn't contain. */
  history: PageView<WorkItemThread> | undefined;
  showsHistory: boolean;
  onToggleHistory: () => void;
  onLoadMore: () => void;
}) {
  const { threads, closedCount } = unlinked;
  const cards = unlinked.cards.filter(({ open }) => !open);
  const asking = new Set(orphanCards.map(({ card }) => card.threadId));
  const row = (thread: WorkItemThread) => (
    <ThreadRow
      key={thread.threadId}
      {...scope}
      thread={thread}
      onOpen={scope.onOpenThread}
      waiting={asking.has(thread.threadId)}
    />
  );
  const { rows = [], total = 0, loading = false, failed = false, hasMore } = history ?? {};
  const hasMoreRow = failed || loading || (hasMore && rows.length > 0);
  return (
    <View style={styles.group} testID="progress-unlinked">
      <SectionHeading title={t('i18nSession.progressUnlinked')} style={styles.heading} />
      <View style={styles.card}>
        {threads.map(row)}
        {cards.map((card) => (
          <DecisionCardRow key={card.cardId} {...scope} card={card} />
        ))}
        {closedCount > 0 && (
          <DisclosureRow
            label={t('i18nSession.progressHistory', { count: closedCount })}
            isOpen={showsHistory}
            onPress={onToggleHistory}
            testID="progress-history"
          />
        )}
        {showsHistory && rows.map(row)}
        {showsHistory && hasMoreRow && (
          <MoreButton
            label={moreLabel(Math.max(0, total - rows.length), { loading, failed })}
            loading={loading}
            failed={failed}
            onPress={onLoadMore}
            testID="progress-history-more"
          />
        )}
      </View>
    </View>
  );
}

function groupTitle(id: ProgressGroupId): string {
  switch (id) {
    case 'needs_you':
      return t('i18nSession.progressNeedsYou');
    case 'review':
      return t('i18nSession.progressReview');
    case 'active':
      return t('i18nSession.progressActive');
    case 'scheduled':
      return t('i18nSession.progressScheduled');
    case 'parked':
      return t('i18nSession.progressParked');
    case 'done':
      return t('i18nSession.progressDone');
  }
}

const styles = StyleSheet.create((theme) => ({
  group: { gap: ui.space[2] },
  /** The same style as the titles of `SectionHeading`. */
  title: {
    ...ui.type.secondary,
    letterSpacing: 0.1,
    textTransform: 'uppercase',
    color: theme.colors.groupped.sectionTitle,
  },
  heading: { paddingTop: ui.space[2], paddingBottom: 0 },
  urgent: { color: theme.colors.ink.warningCritical },
  orphans: {
    padding: ui.space[2],
    borderRadius: ui.radius.card,
    borderWidth: 1,
    borderColor: theme.colors.warningCritical,
    backgroundColor: theme.colors.groupped.card,
  },
  card: {
    padding: ui.space[1],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.groupped.card,
  },
}));
