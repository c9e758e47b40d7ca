/** Creates a task from a prompt and a cron expression. */
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { TextField } from '@/components/ui/FormField';
import { FormSubmit } from '@/components/ui/formSubmit';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { expectsKeys } from '@/hooks/useFocusVisible';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { scheduledCronInput } from './scheduledTaskList';
import type { ScheduledTaskInput } from './useScheduledTasks';

export const EMPTY_TASK_DRAFT = { name: '', prompt: '', cron: '' };

export function ScheduledTaskComposer({
  draft,
  onChange,
  onCreate,
  onCreated,
}: {
  draft: typeof EMPTY_TASK_DRAFT;
  onChange: (draft: typeof EMPTY_TASK_DRAFT) => void;
  onCreate: (input: ScheduledTaskInput) => Promise<unknown>;
  onCreated: () => void;
}) {
  const editDraft = (change: Partial<typeof draft>) => onChange({ ...draft, ...change });
  // The form may be closed and opened again while its task is being created.
  const { run, busy } = useAction({ name: 'create-scheduled-task' });
  const input = scheduledCronInput(draft.prompt, draft.cron);
  const create = () => {
    if (!input) return;
    const name = draft.name.trim();
    // After a failure, the input stays for another try.
    void run(() => onCreate({ ...(name && { name }), ...input }), { onDone: onCreated });
  };
  return (
    <Surface tone="grouped" style={styles.composer} testID="scheduled-task-composer">
      <Text accessibilityRole="header" aria-level={2} style={styles.title}>
        {t('settingsScheduledTasks.newTaskTitle')}
      </Text>
      <FormSubmit value={create}>
        <TextField
          autoFocus={expectsKeys()}
          value={draft.name}
          onChangeText={(name) => editDraft({ name })}
          placeholder={t('settingsScheduledTasks.newTaskNamePlaceholder')}
          accessibilityLabel={t('settingsScheduledTasks.newTaskNamePlaceholder')}
          testID="new-task-name"
        />
        <TextField
          multiline
          value={draft.prompt}
          onChangeText={(prompt) => editDraft({ prompt })}
          placeholder={t('settingsScheduledTasks.newTaskPromptPlaceholder')}
          accessibilityLabel={t('settingsScheduledTasks.newTaskPromptPlaceholder')}
          testID="new-task-prompt"
        />
        <TextField
          value={draft.cron}
          onChangeText={(cron) => editDraft({ cron })}
          placeholder={t('settingsScheduledTasks.newTaskCronPlaceholder')}
          accessibilityLabel={t('settingsScheduledTasks.newTaskCronPlaceholder')}
          autoCapitalize="none"
          autoCorrect={false}
          testID="new-task-cron"
        />
      </FormSubmit>
      <Text style={styles.hint}>{t('settingsScheduledTasks.newTaskHint')}</Text>
      <Button
        label={t('settingsScheduledTasks.create')}
        disabled={!input}
        loading={busy}
        onPress={create}
        style={styles.create}
        testID="new-task-create"
      />
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  composer: { gap: ui.space[3] },
  title: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  hint: { ...ui.type.secondary, color: theme.colors.textSecondary },
  create: { alignSelf: 'flex-end' },
}));
