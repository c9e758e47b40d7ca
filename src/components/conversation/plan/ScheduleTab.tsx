/** Lists the scheduled tasks of a persona. The user can pause, run and delete them. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { onDemand } from '@/components/ui/onDemand';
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
import { CardColumn, DetailRow } from '../detail/detailParts';

const TaskModal = onDemand(() =>
  import('@/components/tasks/scheduled/ScheduledTaskDetailModal').then((module) => module.MachineTaskModal),
);

const TIMES_REFRESH_MS = 30_000;
const BUTTON = { variant: 'secondary', size: 'compact' } as const;

export type ScheduleTabProps = { wobba: WobbaRecord; machineId: string };

export function ScheduleTab({ wobba, machineId }: ScheduleTabProps) {
  const threads = useWobbaThreads(machineId, wobba.id);
  const { data, loading, error, reload } = useMachineReader(scheduledTaskLists, machineId);
  const action = useAction({ key: machineId });
  const [openTaskId, setOpenTaskId] = useState<string | null>(null);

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
        <ItemGroup title={t('i18nWobba.scheduledCount', { count: tasks.length })}>
          {tasks.map((task, index) => (
            <TaskBlock
              key={task.id}
              task={task}
              machineId={machineId}
              action={action}
              onOpen={() => setOpenTaskId(task.id)}
              onChanged={() => reload({ force: false })}
              divided={index > 0}
            />
          ))}
        </ItemGroup>
      ) : (
        !error && (
          <OnceThreadsKnown machineId={machineId} wobbaId={wobba.id}>
            <CenteredNotice icon="alarm-outline" title={t('i18nWobba.noSchedule')} />
          </OnceThreadsKnown>
        )
      )}
      {openTaskId && (
        <TaskModal machineId={machineId} taskId={openTaskId} onClose={() => setOpenTaskId(null)} />
      )}
    </ScreenScroll>
  );
}

function TaskBlock({
  task,
  machineId,
  action,
  onOpen,
  onChanged,
  divided,
}: {
  task: ScheduledTask;
  machineId: string;
  action: Action;
  onOpen: () => void;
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
        onPress={onOpen}
        testID="schedule-open"
        summary={lastRun ? summary + t('i18nWobba.lastRunSummary', { summary: lastRun }) : summary}
        meta={nextRun ? dayAndTimeLabel(nextRun) : undefined}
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
