import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { deadlineBadge, MINUTE_MS, milestoneLine } from '@/sync/personas/activity/deadlineLabels';
import { humanizeIds, threadLabel } from '@/sync/personas/activity/readableIds';
import { formatThreadLocationLabel } from '@/sync/personas/workspaces/locationLabels';
import { threadStateLabel } from '@/sync/tasks/taskTexts';
import type { WorkItemThread } from '@/sync/tasks/workItemRecords';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { MENU_BUTTON_WIDTH } from '../threads/RowWithMenu';
import { ThreadMenuRow } from '../threads/ThreadMenuRow';
import {
  deadlineLabel,
  type ProgressScope,
  type RepoPlace,
  useDisplayColor,
  useMinuteClock,
} from './progressPieces';

type ThreadRowProps = Pick<ProgressScope, 'wobbaId' | 'machineId' | 'localMachineId' | 'names'> &
  RepoPlace & {
    thread: WorkItemThread;
    onOpen: (threadId: string) => void;
    /** Whether one of its questions waits for the user. */
    waiting?: boolean;
    /** False if the thread's own folder no longer exists. */
    workdirExists?: boolean;
  };

export function ThreadRow(props: ThreadRowProps) {
  const { thread, onOpen, wobbaId, machineId, localMachineId, repoOpenPath, repoExists, workdirExists } =
    props;
  const label = threadLabel(thread);
  return (
    <ThreadMenuRow
      thread={{ ...thread, workdirExists }}
      label={label}
      owner={{ wobbaId, machineId, localMachineId }}
      repoOpenPath={repoOpenPath}
      repoExists={repoExists}
      leading={<RowIcon name="git-branch-outline" />}
    >
      {(hasButton) => (
        <PlainPressable
          accessibilityHint={t('i18nSession.wiOpenThread')}
          onPress={() => onOpen(thread.threadId)}
          feedback="fill"
          style={styles.row}
          testID={`progress-thread-${thread.threadId}`}
        >
          <ThreadFacts {...props} label={label} />
          <View style={styles.end}>{!hasButton && <RowIcon name="chevron-forward" />}</View>
        </PlainPressable>
      )}
    </ThreadMenuRow>
  );
}

function ThreadFacts({
  thread,
  label,
  machineId,
  names,
  waiting = false,
  repoOpenPath,
}: Pick<ThreadRowProps, 'thread' | 'machineId' | 'names' | 'waiting' | 'repoOpenPath'> & { label: string }) {
  const colorOf = useDisplayColor();
  const { machine, workdir, state, summary, deadlineAtMs, lastMilestone } = thread;
  const now = useMinuteClock(machineId, deadlineAtMs !== undefined || !!lastMilestone);
  const milestone = milestoneLine(thread, now);
  const badge = deadlineBadge(thread, now);
  // Below the name of its project, the thread's folder would only repeat it.
  const place = formatThreadLocationLabel({ machine, workdir: repoOpenPath ? null : workdir });
  const status = [threadStateLabel(state), summary && humanizeIds(summary, names)]
    .filter(Boolean)
    .join(' · ');
  return (
    <>
      <RowIcon name="git-branch-outline" color={colorOf(waiting ? 'needs_you' : state)} />
      <View style={styles.words}>
        <View style={styles.titleLine}>
          <Text numberOfLines={1} style={styles.title}>
            {label}
          </Text>
          {place && (
            <View style={styles.chip}>
              <Text numberOfLines={1} style={styles.note}>
                {place}
              </Text>
            </View>
          )}
        </View>
        <Text numberOfLines={2} style={styles.note}>
          {waiting ? t('i18nSession.wiNeedsYou') : status}
        </Text>
        {milestone && (
          <Text numberOfLines={1} style={styles.note}>
            {t('i18nSession.wiLastMilestone', {
              ago: milestone.ago,
              text: humanizeIds(milestone.text, names),
            })}
          </Text>
        )}
      </View>
      {badge && (
        <View style={[styles.pill, badge.kind === 'overdue' && styles.overdue]}>
          <Text style={[styles.pillText, badge.kind === 'overdue' && styles.overdueText]}>
            {deadlineLabel(badge.kind, badge.minutes * MINUTE_MS)}
          </Text>
        </View>
      )}
    </>
  );
}

function RowIcon({ name, color }: { name: 'git-branch-outline' | 'chevron-forward'; color?: string }) {
  const { textSecondary } = useUnistyles().theme.colors;
  return <Icon name={name} size={ui.space[4]} color={color ?? textSecondary} />;
}

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: ui.control.input,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingVertical: ui.space[2],
    paddingLeft: ui.space[2],
    borderRadius: ui.radius.control,
  },
  words: { flex: 1, minWidth: 0 },
  titleLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: ui.space[2] },
  title: { ...ui.type.bodySmall, flexShrink: 1, color: theme.colors.text },
  chip: {
    flexShrink: 1,
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
  },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
  pill: {
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.pill,
    borderWidth: 1,
    borderColor: theme.colors.overlay.glassBorder,
  },
  overdue: { borderColor: 'transparent', backgroundColor: theme.colors.warningCritical },
  pillText: { ...ui.type.caption, color: theme.colors.textSecondary },
  overdueText: { color: theme.colors.surface },
  end: { width: MENU_BUTTON_WIDTH, alignItems: 'center' },
}));
