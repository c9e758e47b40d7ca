/** Lists the scheduled tasks of a persona. The user can pause, run and delete them. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { OnceThreadsKnown } from '@/components/wobba/ListFailure';
import { type Action, useAction } from '@/hooks/useAction';
import { useNowOf } from '@/hooks/useNow';
import { useMachineReader } from '@/loading/useMachineReader';
import { Modal } from '@/modal';
import { type MachineAnswer, unwrapOrThrow } from '@/sync/ops/envelope';
import {
  machineDeleteScheduledTask,
  machineRunScheduledTaskNow,
  machineToggleScheduledTask,
  type ScheduledTask,
  scheduledTaskLists,
} from '@/sync/ops/scheduledTasks';
import { dayAndTimeLabel } from '@/sync/personas/activity/dayLabels';
import {
  type ScheduleStatus,
  scheduleLabel,
  scheduleStatus,
  wobbaScheduledTasks,
} from '@/sync/personas/activity/wobbaSchedule';
import { useWobbaThreads } from '@/sync/personas/useWobbas';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { CardColumn, DetailGroup, DetailRow } from '../detail/detailParts';

const TIMES_REFRESH_MS = 30_000;
const BUTTON = { variant: 'secondary', size: 'compact' } as const;

export type ScheduleTabProps = { wobba: WobbaRecord; machineId: string };

export function ScheduleTab({ wobba, machineId }: ScheduleTabProps) {
  const threads = useWobbaThreads(machineId, wobba.id);
  const { data, loading, error, reload } = useMachineReader(scheduledTaskLists, machineId);
  const action = useAction({ key: machineId });

  if (!data) {
    if (error) return <LoadErrorState error={error} onRetry={() => void reload()} retrying={loading} />;
    return loading ? <CenteredNotice /> : null;
  }
  const tasks = wobbaScheduledTasks(data, wobba, threads);
  return (
    <ScreenScroll contentContainerStyle={styles.page} testID="schedule-tab">
      {error && (
        <CardColumn style={styles.failure}>
          <LoadErrorState variant="banner" error={error} onRetry={() => void reload()} retrying={loading} />
        </CardColumn>
      )}
      {tasks.length > 0 ? (
        <DetailGroup title={t('i18nWobba.scheduledCount', { count: tasks.length })}>
          {tasks.map((task, index) => (
            <TaskBlock
              key={task.id}
              task={task}
              machineId={machineId}
              action={action}
              onChanged={() => reload({ force: false })}
              divided={index > 0}
            />
          ))}
        </DetailGroup>
      ) : (
        !error && (
          <OnceThreadsKnown machineId={machineId} wobbaId={wobba.id}>
            <CenteredNotice icon={null} hint={t('i18nWobba.noSchedule')} />
          </OnceThreadsKnown>
        )
      )}
    </ScreenScroll>
  );
}

function TaskBlock({
  task,
  machineId,
  action,
  onChanged,
  divided,
}: {
  task: ScheduledTask;
  machineId: string;
  action: Action;
  onChanged: () => Promise<void>;
  divided: boolean;
}) {
  const { colors } = useUnistyles().theme;
  const { id, enabled, schedule, timezone, state } = task;
  const { label, tone } = scheduleStatus(task);
  const now = new Date(useNowOf(machineId, TIMES_REFRESH_MS));
  const name = task.name || t('i18nWobba.scheduledTask');
  const { next_run_at: nextRun, last_result_summary: lastRun } = state;

  const run = (operation: () => Promise<MachineAnswer>) =>
    void action.run(operation, {
      row: id,
      failureTitle: t('wobbaSettings.failed'),
      onDone: onChanged,
    });
  const toggle = () =>
    run(async () =>
      unwrapOrThrow(await machineToggleScheduledTask(machineId, id, !enabled), t('wobbaDelete.errorUnknown')),
    );
  const runNow = () =>
    run(async () => {
      const answer = await machineRunScheduledTaskNow(machineId, id);
      const { success, error = '' } = answer;
      if (success !== true) throw new Error(t('settingsScheduledTasks.runNowFailed', { error }));
      return answer;
    });
  const remove = async () => {
    const isSure = await Modal.confirm(t('common.delete'), name, {
      confirmText: t('common.delete'),
      destructive: true,
    });
    if (!isSure) return;
    run(async () =>
      unwrapOrThrow(await machineDeleteScheduledTask(machineId, id), t('wobbaDelete.errorUnknown')),
    );
  };

  const toneColors: Record<ScheduleStatus['tone'], string> = {
    error: colors.warningCritical,
    active: colors.success,
    muted: colors.textSecondary,
  };
  const summary = `${scheduleLabel(schedule, now, timezone)} · ${label}`;
  const labels = (label: string) => ({
    label,
    accessibilityLabel: t('common.labelled', { label, value: name }),
  });
  return (
    <View style={divided && styles.divided} testID="scheduled-task">
      <DetailRow
        icon="alarm-outline"
        iconColor={toneColors[tone]}
        title={name}
        summary={lastRun ? summary + t('i18nWobba.lastRunSummary', { summary: lastRun }) : summary}
        meta={
          nextRun
            ? t('common.labelled', {
                label: t('settingsScheduledTasks.nextRun'),
                value: dayAndTimeLabel(nextRun),
              })
            : undefined
        }
      />
      <View style={styles.buttons}>
        <Button
          {...BUTTON}
          {...labels(t(enabled ? 'settingsScheduledTasks.disable' : 'settingsScheduledTasks.enable'))}
          disabled={action.busy}
          onPress={toggle}
          testID="schedule-toggle"
        />
        <Button
          {...BUTTON}
          {...labels(t('settingsScheduledTasks.runNow'))}
          disabled={action.busy}
          onPress={runNow}
          testID="schedule-run"
        />
        <Button
          {...BUTTON}
          {...labels(t('common.delete'))}
          textStyle={styles.delete}
          disabled={action.busy}
          onPress={() => void remove()}
          testID="schedule-delete"
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { paddingBottom: ui.space[6] },
  failure: { paddingTop: ui.space[4] },
  divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.colors.divider },
  delete: { color: theme.colors.ink.warningCritical },
  buttons: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    gap: ui.space[2],
    paddingHorizontal: ui.space[4],
    paddingBottom: ui.space[4],
  },
}));
