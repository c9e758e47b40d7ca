/** Shared parts of the rows in a persona's progress. */
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { DecisionCard } from '@/attention/decisionCard';
import { Button } from '@/components/ui/Button';
import { Text } from '@/components/ui/Text';
import { useNowOf } from '@/hooks/useNow';
import { type DeadlineBadge, formatDuration } from '@/sync/personas/activity/deadlineLabels';
import { genericThreadLabel, type IdNames, threadLabel } from '@/sync/personas/activity/readableIds';
import type { WobbaThread } from '@/sync/personas/wobbaRecords';
import type { WobbaWorkItemDisplay, WorkItemCard, WorkItemThread } from '@/sync/tasks/workItemRecords';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** What every row needs to know about the persona. */
export type ProgressScope = {
  wobbaId: string;
  mainSessionId: string;
  /** Empty until it is known. */
  machineId: string;
  localMachineId?: string | null;
  names: IdNames;
  /** The complete decision cards by id. */
  liveById: ReadonlyMap<string, DecisionCard>;
  /** Includes an entry for each of a thread's ids. */
  wobbaThreadById: ReadonlyMap<string, WobbaThread>;
  now: number;
  onOpenThread: (threadId: string) => void;
  onOpenAttachment?: (path: string) => void;
};

/** The project folder under which a row is listed, if any. */
export type RepoPlace = { repoOpenPath?: string | null; repoExists?: boolean };

/** Which tasks are expanded, and which one the page was opened for. */
export type ItemFocus = {
  expanded: ReadonlySet<string>;
  onToggleItem: (todoId: string) => void;
  target: string | null;
};

const CLOCK_MS = 30_000;

export function useMinuteClock(machineId: string, enabled = true): number {
  return useNowOf(machineId, CLOCK_MS, enabled);
}

export function useDisplayColor(): (state: WobbaWorkItemDisplay | WorkItemThread['state']) => string {
  const { warningCritical, status, box, success, textSecondary } = useUnistyles().theme.colors;
  return (state) => {
    switch (state) {
      case 'needs_you':
      case 'failed':
        return warningCritical;
      case 'running':
        return status.connecting;
      case 'review':
      case 'handed_back':
        return box.warning.text;
      case 'done':
        return success;
      default:
        return textSecondary;
    }
  };
}

export function deadlineLabel(kind: DeadlineBadge['kind'], ms: number): string {
  const time = formatDuration(ms);
  return kind === 'overdue'
    ? t('i18nSession.wiDeadlineOverdue', { time })
    : t('i18nSession.wiDeadlineLeft', { time });
}

/** Returns null for a card that belongs to no thread. */
export function fromThreadLabel(
  { threadId }: Pick<WorkItemCard, 'threadId'>,
  thread: WorkItemThread | null | undefined,
): string | null {
  if (!threadId) return null;
  const name = thread ? threadLabel(thread) : genericThreadLabel();
  return t('i18nSession.progressCardFromThread', { name });
}

/** The end of a list that has more rows, or shows only its first ones. */
export function MoreButton({
  label,
  loading = false,
  failed = false,
  onPress,
  testID,
}: {
  label: string;
  loading?: boolean;
  /** Whether the last attempt failed. The label then says so and offers another one. */
  failed?: boolean;
  onPress: () => void;
  testID: string;
}) {
  return (
    <Button
      variant="secondary"
      label={label}
      textStyle={failed && !loading && styles.failed}
      disabled={loading}
      onPress={onPress}
      testID={testID}
    />
  );
}

/** Replaces a list without rows. */
export function EmptyNote({ text }: { text: string }) {
  return <Text style={styles.empty}>{text}</Text>;
}

export function SubLabel({ text }: { text: string }) {
  return (
    <Text role="heading" aria-level={4} style={styles.subLabel}>
      {text}
    </Text>
  );
}

const styles = StyleSheet.create((theme) => ({
  failed: { color: theme.colors.ink.warningCritical },
  empty: {
    ...ui.type.bodySmall,
    paddingVertical: ui.space[8],
    textAlign: 'center',
    color: theme.colors.textSecondary,
  },
  subLabel: {
    ...ui.type.caption,
    ...semiBoldText(),
    marginTop: ui.space[1],
    paddingHorizontal: ui.space[2],
    color: theme.colors.textSecondary,
  },
}));
