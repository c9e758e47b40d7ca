import { FormField, TextField } from '@/components/ui/FormField';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { machineListModels } from '@/sync/ops/models';
import type { ScheduledTask } from '@/sync/ops/scheduledTasks';
import { t } from '@/text';
import { ModelEffortEditor } from './ModelEffortEditor';
import { ScheduleEditor } from './ScheduleEditor';
import type { ScheduledTaskEdit, ScheduledTaskMistakes } from './scheduledTaskEdit';
import { useLateError } from './useLateError';

const PROJECT_EXAMPLE = '~/project';
const TIMEZONE_EXAMPLE = 'Europe/Berlin';
const DEFAULT_MODEL_ID = 'default';

export type ScheduledTaskFormProps = {
  task: ScheduledTask;
  edit: ScheduledTaskEdit;
  mistakes: ScheduledTaskMistakes;
  /** Gets the latest values, since one press may change several. */
  onEdit: (change: (edit: ScheduledTaskEdit) => Partial<ScheduledTaskEdit>) => void;
  machineId?: string | null;
};

export function ScheduledTaskForm({ task, edit, mistakes, onEdit, machineId }: ScheduledTaskFormProps) {
  // Without the list, the model can't be changed; everything else can.
  const { data: list } = useKeyedLoad(machineId, machineListModels);
  const models = list?.models ?? [];
  const defaultModelId = list?.defaultModelId || DEFAULT_MODEL_ID;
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
          // Also brings the form's beginning into view: the button that opens it stands below the task.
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
      {/* Its pickers are read once, and so anew when the machine's schedule changes under them. */}
      <ScheduleEditor
        key={JSON.stringify(task.schedule)}
        schedule={task.schedule}
        edits={edit.schedule}
        mistakes={mistakes}
        timezone={edit.timezone}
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
    </>
  );
}
