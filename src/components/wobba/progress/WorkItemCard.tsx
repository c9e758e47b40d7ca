/** A persona's task. It expands to its decisions and threads. */
import { type Ref, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { DisclosureRow } from '@/components/ui/DisclosureRow';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { formatDuration } from '@/sync/personas/activity/deadlineLabels';
import { humanizeIds } from '@/sync/personas/activity/readableIds';
import { displayLabel } from '@/sync/tasks/taskTexts';
import { displayTaskTitle } from '@/sync/tasks/taskTitles';
import { type ItemMeta, itemMeta, type ProgressItem } from '@/sync/tasks/workItemProgress';
import type { WobbaWorkItem, WorkItemThread } from '@/sync/tasks/workItemRecords';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { DecisionCardRow } from './DecisionCardRow';
import {
  deadlineLabel,
  fromThreadLabel,
  type ProgressScope,
  type RepoPlace,
  SubLabel,
  useDisplayColor,
} from './progressPieces';
import { ThreadRow } from './ThreadRow';

type WorkItemCardProps = ProgressScope &
  RepoPlace & {
    progress: ProgressItem;
    open: boolean;
    /** Whether the page was opened for this task. */
    focused: boolean;
    onToggle: () => void;
    ref?: Ref<View>;
  };

export function WorkItemCard(props: WorkItemCardProps) {
  const { progress, open, focused, onToggle, names, now, ref } = props;
  const { textSecondary } = useUnistyles().theme.colors;
  const { item, display } = progress;
  const accent = useDisplayColor()(display);
  const cards = shownCards(progress);
  const hasBody = cards.length > 0 || item.threads.length > 0;
  const title = humanizeIds(displayTaskTitle(item.title, item.createdAtMs), names);
  return (
    <View
      ref={ref}
      accessibilityState={{ selected: focused }}
      aria-current={focused || undefined}
      style={[styles.card, focused && { borderColor: accent }]}
      testID={`progress-item-${item.todoId}`}
    >
      <PlainPressable
        aria-expanded={hasBody ? open : undefined}
        onPress={hasBody ? onToggle : undefined}
        feedback="fill"
        style={styles.header}
        testID={`progress-item-${item.todoId}-toggle`}
      >
        <View style={styles.titleLine}>
          <View style={styles.titleAndBadge}>
            <Text numberOfLines={2} style={styles.title}>
              {title || t('i18nSession.wiGenericItem')}
            </Text>
            <View style={[styles.badge, { borderColor: accent }]}>
              <StatusDot color={accent} />
              <Text style={styles.badgeText}>{displayLabel(display)}</Text>
            </View>
          </View>
          {hasBody && (
            <Icon name={open ? 'chevron-up' : 'chevron-down'} size={ui.space[4]} color={textSecondary} />
          )}
        </View>
        {item.note && (
          <Text numberOfLines={open ? undefined : 2} style={styles.note}>
            {humanizeIds(item.note, names)}
          </Text>
        )}
        <MetaLine meta={itemMeta(progress, now)} />
      </PlainPressable>
      {open && hasBody && (
        <View style={styles.body}>
          {cards.length > 0 && <SubLabel text={t('i18nSession.wiDecisions')} />}
          {cards.map((card) => (
            <DecisionCardRow
              key={card.cardId}
              {...props}
              card={card}
              fromThread={fromThreadLabel(
                card,
                item.threads.find(({ threadId }) => threadId === card.threadId),
              )}
            />
          ))}
          {item.threads.length > 0 && <Threads {...props} threads={item.threads} />}
        </View>
      )}
    </View>
  );
}

/** Returns open cards first. A finished task has none left to answer. */
function shownCards({ item: { cards }, display }: ProgressItem): WobbaWorkItem['cards'] {
  const settled = cards.filter(({ open }) => !open);
  return display === 'done' ? settled : [...cards.filter(({ open }) => open), ...settled];
}

/** Lists the latest thread first, and collapses the finished ones. */
function Threads({ threads, ...scope }: ProgressScope & RepoPlace & { threads: readonly WorkItemThread[] }) {
  const [showsClosed, setShowsClosed] = useState(false);
  const latestFirst = [...threads].reverse();
  const closed = latestFirst.filter(({ state }) => state === 'closed');
  const row = (thread: WorkItemThread) => (
    <ThreadRow
      key={thread.threadId}
      {...scope}
      thread={thread}
      onOpen={scope.onOpenThread}
      workdirExists={scope.wobbaThreadById.get(thread.threadId)?.workdirExists}
    />
  );
  return (
    <>
      <SubLabel text={t('i18nSession.wiThreads')} />
      {latestFirst.filter(({ state }) => state !== 'closed').map(row)}
      {closed.length > 0 && (
        <DisclosureRow
          label={t('i18nSession.wiThreadsClosedMore', { count: closed.length })}
          isOpen={showsClosed}
          onPress={() => setShowsClosed(!showsClosed)}
          testID="progress-closed-threads"
        />
      )}
      {showsClosed && closed.map(row)}
    </>
  );
}

function MetaLine({ meta }: { meta: ItemMeta }) {
  const colorOf = useDisplayColor();
  const { openCardCount, threadDots, threadCount, runningCount, deadline, rework, waitedMs } = meta;
  const hasAny = openCardCount > 0 || threadCount > 0 || deadline || rework || waitedMs !== null;
  if (!hasAny) return null;
  return (
    <View style={styles.meta}>
      {openCardCount > 0 && (
        <Text style={styles.urgent}>{`✋ ${t('i18nSession.wiMetaCards', { count: openCardCount })}`}</Text>
      )}
      {threadCount > 0 && (
        <View style={styles.threads}>
          {threadDots.map((state, index) => (
            <StatusDot key={index} color={colorOf(state)} />
          ))}
          <Text style={styles.note}>
            {runningCount > 0
              ? t('i18nSession.wiMetaThreadsRunning', { count: threadCount, running: runningCount })
              : t('i18nSession.wiMetaThreads', { count: threadCount })}
          </Text>
        </View>
      )}
      {deadline?.kind === 'overdue' && (
        <Text style={styles.urgent}>{deadlineLabel(deadline.kind, deadline.ms)}</Text>
      )}
      {deadline?.kind === 'left' && (
        <Text style={styles.note}>{deadlineLabel(deadline.kind, deadline.ms)}</Text>
      )}
      {rework && <Text style={styles.note}>{t('i18nSession.wiMetaRework')}</Text>}
      {waitedMs !== null && (
        <Text style={styles.note}>{t('i18nSession.progressWaited', { time: formatDuration(waitedMs) })}</Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    overflow: 'hidden',
    borderRadius: ui.radius.card,
    borderWidth: 1,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.groupped.card,
  },
  header: { gap: ui.space[1], padding: ui.space[3] },
  titleLine: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  // A long title gets the whole line.
  titleAndBadge: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: ui.space[2],
    rowGap: ui.space[1],
  },
  title: { ...ui.type.body, ...semiBoldText(), flexGrow: 1, flexShrink: 1, color: theme.colors.text },
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.pill,
    borderWidth: 1,
  },
  badgeText: { ...ui.type.caption, color: theme.colors.text },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
  urgent: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.ink.warningCritical },
  meta: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: ui.space[3] },
  threads: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  body: { gap: ui.space[1], padding: ui.space[1], paddingTop: 0 },
}));
