/** The details of a task, with all its actions. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { FormSubmit } from '@/components/ui/formSubmit';
import { Icon } from '@/components/ui/icons/Icon';
import { FailureText } from '@/components/ui/StatusText';
import { keptForm } from '@/hooks/keptForm';
import { useAction } from '@/hooks/useAction';
import { isTaskOver, type ScheduledTask, type ScheduledTaskStatus } from '@/sync/ops/scheduledTasks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { elapsedSince } from '@/utils/clock';
import { isUnansweredChange } from '@/utils/rpcError';
import { ScheduledTaskFacts, ScheduledTaskRuns } from './ScheduledTaskFacts';
import { ScheduledTaskForm } from './ScheduledTaskForm';
import {
  type ScheduledTaskEdit,
  scheduledTaskChangesOf,
  scheduledTaskEditOf,
  scheduledTaskMistakes,
} from './scheduledTaskEdit';
import type { ScheduledTaskChanges } from './useScheduledTasks';
import { useWholeScheduledTask } from './useWholeScheduledTask';

/** The second click of a double click on "Delete" would answer the question that takes its place. */
const DOUBLE_CLICK_MS = 500;

/**
 * Contains only the fields that the user has edited, so the others follow the task. Null while the task isn't being
 * edited.
 */
const useTaskEdit = keptForm<Partial<ScheduledTaskEdit> | null>(null);

/** A missing action is not offered. If an action rejects, the task is unchanged. */
type ScheduledTaskDetailPanelProps = {
  task: ScheduledTask;
  machineId: string;
  onToggle?: (id: string, enabled: boolean) => Promise<unknown>;
  onSetStatus?: (id: string, status: ScheduledTaskStatus) => Promise<unknown>;
  onDelete?: (id: string) => Promise<unknown>;
  onUpdate?: (id: string, changes: ScheduledTaskChanges) => Promise<unknown>;
  onRunNow?: (id: string) => Promise<unknown>;
  onViewSession?: (sessionId: string) => void;
  onDeleted?: () => void;
};

/** The key resets the state for each task, so that neither input nor a pending deletion applies to the next one. */
export function ScheduledTaskDetailPanel(props: ScheduledTaskDetailPanelProps) {
  return <TaskPanel key={props.task.id} {...props} />;
}

function TaskPanel({
  task: listed,
  machineId,
  onUpdate,
  onRunNow,
  onViewSession,
  ...actions
}: ScheduledTaskDetailPanelProps) {
  const { task, promptSaved } = useWholeScheduledTask(listed, machineId);
  const [edited, setEdited] = useTaskEdit(`${machineId}/${task.id}`);
  const [runError, setRunError] = useState<string | null>(null);
  const saving = useAction();
  const running = useAction();

  const filled = scheduledTaskEditOf(task);
  const changes = scheduledTaskChangesOf(task, edited ?? {});
  const mistakes = scheduledTaskMistakes(changes);
  const isMistaken = Object.values(mistakes).includes(true);
  const save = () => {
    if (!onUpdate || !edited || isMistaken) return;
    const hasChanges = Object.keys(changes).length > 0;
    void saving.run(async () => hasChanges && onUpdate(task.id, changes), {
      onDone: () => {
        if (changes.task_prompt !== undefined) promptSaved(changes.task_prompt);
        // If the user has typed more meanwhile, the form stays open.
        setEdited((current) => (current === edited ? null : current));
      },
    });
  };
  const runNow = () => {
    if (!onRunNow) return;
    setRunError(null);
    void running.run(() => onRunNow(task.id), {
      onFailure: (error, words) =>
        setRunError(
          isUnansweredChange(error) ? words : t('settingsScheduledTasks.runNowFailed', { error: words }),
        ),
    });
  };

  return (
    <View style={styles.page}>
      <View style={styles.content} testID="scheduled-task-detail">
        {edited ? (
          <FormSubmit value={save}>
            <ScheduledTaskForm
              task={task}
              edit={{ ...filled, ...edited }}
              mistakes={mistakes}
              onEdit={(change) =>
                setEdited((current) => ({ ...current, ...change({ ...filled, ...current }) }))
              }
              machineId={machineId}
            />
          </FormSubmit>
        ) : (
          <ScheduledTaskFacts task={task} />
        )}
        <ScheduledTaskRuns task={task} machineId={machineId} onViewSession={onViewSession} />
        {runError !== null && <FailureText>{runError}</FailureText>}
      </View>
      <View style={styles.buttons}>
        {edited ? (
          <>
            <Button variant="secondary" label={t('common.cancel')} onPress={() => setEdited(null)} />
            <Button
              label={t(saving.busy ? 'settingsScheduledTasks.saving' : 'common.save')}
              loading={saving.busy}
              disabled={isMistaken}
              onPress={save}
              testID="task-save"
            />
          </>
        ) : (
          <>
            {onRunNow && <RunButton isRunning={running.busy} onPress={runNow} />}
            {onUpdate && (
              <Button
                variant="secondary"
                label={t('settingsScheduledTasks.edit')}
                onPress={() => setEdited({})}
                testID="task-edit"
              />
            )}
            <ChangeButtons task={task} {...actions} />
          </>
        )}
      </View>
    </View>
  );
}

function RunButton({ isRunning, onPress }: { isRunning: boolean; onPress: () => void }) {
  const { accent } = useUnistyles().theme.colors;
  return (
    <Button
      label={t(isRunning ? 'settingsScheduledTasks.runningNow' : 'settingsScheduledTasks.runNow')}
      leading={<Icon name="play" size={14} color={accent.on} />}
      disabled={isRunning}
      onPress={onPress}
      testID="task-run"
    />
  );
}

function ChangeButtons({
  task,
  onToggle,
  onSetStatus,
  onDelete,
  onDeleted,
}: Pick<ScheduledTaskDetailPanelProps, 'task' | 'onToggle' | 'onSetStatus' | 'onDelete' | 'onDeleted'>) {
  const { run, busy } = useAction();
  /** When "Delete" was pressed, which then asks in place. */
  const [armedAt, setArmedAt] = useState<number | null>(null);
  const isArmed = armedAt !== null;
  const { id, enabled } = task;
  const isOver = isTaskOver(task);

  const remove = () => {
    if (!onDelete) return;
    if (!isArmed) return setArmedAt(Date.now());
    if (elapsedSince(armedAt) < DOUBLE_CLICK_MS) return;
    const onDone = () => {
      setArmedAt(null);
      onDeleted?.();
    };
    void run(() => onDelete(id), { onDone });
  };
  return (
    <>
      {onToggle && (
        <Button
          variant="secondary"
          label={t(enabled ? 'settingsScheduledTasks.disable' : 'settingsScheduledTasks.enable')}
          disabled={busy}
          onPress={() => void run(() => onToggle(id, !enabled))}
          testID="task-toggle"
        />
      )}
      {onSetStatus && (
        <Button
          variant="secondary"
          label={t(isOver ? 'settingsScheduledTasks.reopen' : 'settingsScheduledTasks.markDone')}
          disabled={busy}
          onPress={() => void run(() => onSetStatus(id, isOver ? 'active' : 'completed'))}
          testID="task-done"
        />
      )}
      {onDelete && (
        <Button
          variant={isArmed ? 'destructive' : 'ghost'}
          label={t(isArmed ? 'settingsScheduledTasks.confirm' : 'common.delete')}
          textStyle={!isArmed && styles.delete}
          disabled={busy}
          onPress={remove}
          testID="task-delete"
        />
      )}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  content: { gap: ui.space[5] },
  page: { gap: ui.space[6] },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[2] },
  delete: { color: theme.colors.ink.warningCritical },
}));
