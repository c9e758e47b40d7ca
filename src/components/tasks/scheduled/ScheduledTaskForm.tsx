import { FormField, TextField } from '@/components/ui/FormField';
import { Text } from '@/components/ui/Text';
import { useMachineModels } from '@/hooks/useMachineModels';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { t } from '@/text';
import { ModelEffortEditor } from './ModelEffortEditor';
import { ScheduleEditor } from './ScheduleEditor';
import { formatTaskType } from './scheduledTaskDetailTexts';
import type { ScheduledTaskEdit, ScheduledTaskMistakes } from './scheduledTaskEdit';
import { useLateError } from './useLateError';

const PROJECT_EXAMPLE = '~/project';
const TIMEZONE_EXAMPLE = 'Europe/Berlin';

export type ScheduledTaskFormProps = {
  task: ScheduledTask;
  edit: ScheduledTaskEdit;
  mistakes: ScheduledTaskMistakes;
  /** Takes a function of the latest values, since one press may change several fields. */
  onEdit: (change: (edit: ScheduledTaskEdit) => Partial<ScheduledTaskEdit>) => void;
  machineId?: string | null;
};

export function ScheduledTaskForm({ task, edit, mistakes, onEdit, machineId }: ScheduledTaskFormProps) {
  // If the list fails to load, only the model can't be changed.
  const { models, defaultModelId } = useMachineModels(machineId).list;
  const timezone = useLateError(
    mistakes.timezone
      ? t('settingsScheduledTasks.timezoneMistaken', { example: TIMEZONE_EXAMPLE })
      : undefined,
  );
  const model = models.find(({ id }) => id === (edit.model ?? defaultModelId));

  return (
    <>
      <FormField label={t('thread.name')}>
        <TextField
          // This also scrolls to the top of the form: the button that opens it is below the task.
          autoFocus
          value={edit.name}
          onChangeText={(name) => onEdit(() => ({ name }))}
          testID="task-name"
        />
      </FormField>
      <FormField label={t('settingsScheduledTasks.taskPrompt')}>
        <TextField
          multiline
          value={edit.prompt}
          onChangeText={(prompt) => onEdit(() => ({ prompt }))}
          testID="task-prompt"
        />
      </FormField>
      <FormField label={t('settingsScheduledTasks.runsOn')}>
        <Text>{formatTaskType(task.task_type)}</Text>
      </FormField>
      <FormField label={t('settingsScheduledTasks.project')}>
        <TextField
          value={edit.project}
          onChangeText={(project) => onEdit(() => ({ project }))}
          placeholder={PROJECT_EXAMPLE}
          autoCapitalize="none"
          autoCorrect={false}
          testID="task-project"
        />
      </FormField>
      <ModelEffortEditor
        machineId={machineId}
        editProfileId={edit.model}
        setEditProfileId={(id) => onEdit(() => ({ model: id }))}
        editReasoningEffort={edit.effort}
        setEditReasoningEffort={(effort) => onEdit(() => ({ effort }))}
        availableModels={models}
        defaultModelId={defaultModelId}
        editableEffortLevels={model?.supportedReasoningEfforts}
      />
      {/* The key resets the pickers when the schedule changes on the machine, since they read it only once. */}
      <ScheduleEditor
        key={JSON.stringify(task.schedule)}
        schedule={task.schedule}
        edits={edit.schedule}
        mistakes={mistakes}
        onChange={(change) => onEdit(({ schedule }) => ({ schedule: { ...schedule, ...change } }))}
      />
      <FormField label={t('settingsScheduledTasks.timezone')} error={timezone.error}>
        <TextField
          {...timezone.field}
          value={edit.timezone}
          onChangeText={(text) => onEdit(() => ({ timezone: text }))}
          autoCapitalize="none"
          autoCorrect={false}
          testID="task-timezone"
        />
      </FormField>
    </>
  );
}
