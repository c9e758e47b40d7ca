/** The read-only details of a task. */
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { SectionHeading } from '@/components/ui/SectionHeading';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import {
  formatDetailSchedule,
  formatLastStatus,
  formatTaskTime,
  formatTaskType,
  getLastRunSessionId,
  runningSessionId,
} from './scheduledTaskDetailTexts';
import { formatOver } from './scheduledTaskTexts';

const PROMPT_MAX_HEIGHT = 160;

export function ScheduledTaskFacts({ task }: { task: ScheduledTask }) {
  const { task_prompt, workdir, profile_id, reasoning_effort, timezone, enabled } = task;
  const inherited = t('settingsScheduledTasks.inheritedModel');
  return (
    <>
      <View style={styles.pill} testID="task-state">
        <Text style={styles.pillText}>
          {formatOver(task) ??
            t(enabled ? 'settingsScheduledTasks.enabled' : 'settingsScheduledTasks.disabled')}
        </Text>
      </View>
      {!!task_prompt && (
        <Surface tone="grouped" padding={0}>
          <ScrollView nestedScrollEnabled style={styles.prompt} contentContainerStyle={styles.promptText}>
            <Text selectable>{task_prompt}</Text>
          </ScrollView>
        </Surface>
      )}
      <DetailGroup title={t('settingsScheduledTasks.detailsGroupTitle')}>
        <DetailRow label={t('settingsScheduledTasks.runsOn')} value={formatTaskType(task.task_type)} />
        <DetailRow
          label={t('settingsScheduledTasks.project')}
          value={workdir || t('settingsScheduledTasks.noProject')}
        />
        <DetailRow label={t('settingsScheduledTasks.model')} value={profile_id || inherited} />
        <DetailRow label={t('settingsScheduledTasks.effort')} value={reasoning_effort || inherited} />
      </DetailGroup>
      <DetailGroup title={t('settingsScheduledTasks.frequencyGroupTitle')}>
        <DetailRow label={t('settingsScheduledTasks.repeat')} value={formatDetailSchedule(task)} />
        <DetailRow label={t('settingsScheduledTasks.timezone')} value={timezone ?? ''} />
      </DetailGroup>
    </>
  );
}

/** The results of its runs, which are also shown while the task is being edited. */
export function ScheduledTaskRuns({
  task,
  machineId,
  onViewSession,
}: {
  task: ScheduledTask;
  machineId: string;
  onViewSession?: (sessionId: string) => void;
}) {
  const { colors } = useUnistyles().theme;
  const { state, timezone } = task;
  const { last_status, consecutive_errors = 0, last_result_summary } = state;
  const sessionId =
    useStorage(({ sessions }) => runningSessionId(task, machineId, sessions)) ?? getLastRunSessionId(state);
  const statusColor =
    last_status === 'success'
      ? colors.ink.success
      : last_status === 'failed'
        ? colors.ink.warningCritical
        : undefined;
  const isDeletedAfterRun = t(
    task.delete_after_run ? 'settingsScheduledTasks.yesAutoDelete' : 'settingsScheduledTasks.noRecurring',
  );
  return (
    <>
      <DetailGroup title={t('settingsScheduledTasks.executionStats')}>
        <DetailRow label={t('settingsScheduledTasks.totalRuns')} value={String(state.total_runs ?? 0)} />
        <DetailRow
          label={t('settingsScheduledTasks.lastStatus')}
          value={formatLastStatus(last_status)}
          color={statusColor}
        />
        <DetailRow
          label={t('settingsScheduledTasks.lastRun')}
          value={formatTaskTime(state.last_run_at, timezone)}
        />
        <DetailRow
          label={t('settingsScheduledTasks.nextRun')}
          value={formatTaskTime(state.next_run_at, timezone)}
        />
        {consecutive_errors > 0 && (
          <DetailRow
            label={t('settingsScheduledTasks.consecutiveErrors')}
            value={String(consecutive_errors)}
            color={colors.ink.warningCritical}
          />
        )}
        <DetailRow
          label={`${t('settingsScheduledTasks.lastRun')} ${t('settingsScheduledTasks.sessionId')}`}
          value={sessionId ?? t('settingsScheduledTasks.none')}
        />
      </DetailGroup>
      {sessionId && onViewSession && (
        <Button
          variant="secondary"
          label={t('common.message')}
          leading={<Icon name="chatbubble-outline" size={16} color={colors.text} />}
          onPress={() => onViewSession(sessionId)}
          style={styles.start}
          testID="task-open-run"
        />
      )}
      {!!last_result_summary && (
        <View style={styles.group}>
          <SectionHeading title={t('settingsScheduledTasks.lastResult')} style={styles.title} />
          <Surface tone="grouped">
            <Text selectable style={styles.mono}>
              {last_result_summary}
            </Text>
          </Surface>
        </View>
      )}
      <Text style={styles.note}>
        {[
          t('common.labelled', {
            label: t('settingsScheduledTasks.created'),
            value: formatTaskTime(task.created_at, timezone),
          }),
          t('common.labelled', {
            label: t('settingsScheduledTasks.updated'),
            value: formatTaskTime(task.updated_at, timezone),
          }),
          t('common.labelled', {
            label: t('settingsScheduledTasks.deleteAfterRun'),
            value: isDeletedAfterRun,
          }),
        ].join('  ·  ')}
      </Text>
    </>
  );
}

function DetailGroup({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.group}>
      <SectionHeading title={title} style={styles.title} />
      <Surface tone="grouped" padding={0} style={styles.clip}>
        <View style={styles.rows}>{children}</View>
      </Surface>
    </View>
  );
}

function DetailRow({ label, value, color }: { label: string; value: string; color?: string }) {
  return (
    <View style={styles.row}>
      <Text style={styles.label}>{label}</Text>
      <Text selectable style={[styles.value, !!color && { color }]}>
        {value}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  pill: {
    alignSelf: 'flex-start',
    paddingVertical: ui.space[1],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.surfaceHighest,
  },
  pillText: { ...ui.type.label, ...semiBoldText() },
  prompt: { maxHeight: PROMPT_MAX_HEIGHT },
  promptText: { padding: ui.space[4] },
  group: { gap: ui.space[2] },
  title: { paddingTop: 0, paddingBottom: 0 },
  clip: { overflow: 'hidden' },
  // The card clips the line above its first row.
  rows: { marginTop: -StyleSheet.hairlineWidth },
  row: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    gap: ui.space[4],
    paddingVertical: ui.space[3],
    paddingHorizontal: ui.space[4],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
  label: { ...ui.type.secondary, flexShrink: 0, maxWidth: '60%', color: theme.colors.textSecondary },
  value: { ...ui.type.secondary, flexShrink: 1, textAlign: 'right', color: theme.colors.text },
  start: { alignSelf: 'flex-start' },
  mono: { ...ui.type.code, ...Typography.mono() },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
