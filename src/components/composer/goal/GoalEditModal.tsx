import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { TextField } from '@/components/ui/FormField';
import { AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { GlassCard } from '@/components/ui/modalCard/GlassCard';
import { ModalButton, ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { createFormDrafts } from '@/hooks/createFormDrafts';
import { useSoftKeyboardHeight } from '@/platform/softKeyboard';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

const objectives = createFormDrafts<string>();

export function GoalEditModal({
  objective,
  onSave,
  onClose,
}: {
  objective: string;
  onSave: (objective: string) => void;
  onClose: () => void;
}) {
  const [text, setText] = objectives.useDraft(objective, objective);
  // Otherwise, the keyboard would cover the buttons, and a multi-line field has no key to close it.
  const keyboardHeight = useSoftKeyboardHeight(true);
  const save = () => {
    onSave(text.trim());
    onClose();
  };
  return (
    <GlassCard style={[styles.card, { marginBottom: keyboardHeight }]} testID="goal-edit">
      <AppModalHeader title={t('i18nOther.editGoal')} />
      <View style={styles.content}>
        <TextField
          autoFocus
          multiline
          numberOfLines={4}
          accessibilityLabel={t('i18nOther.editGoal')}
          value={text}
          onChangeText={setText}
          placeholder={t('i18nOther.goalPlaceholder')}
          containerStyle={styles.frame}
          style={styles.input}
          testID="goal-edit-objective"
        />
      </View>
      <AppModalFooter>
        <ModalCancelButton onPress={onClose} />
        <ModalButton label={t('i18nOther.save')} disabled={!text.trim()} onPress={save} />
      </AppModalFooter>
    </GlassCard>
  );
}

const styles = StyleSheet.create({
  card: { width: 420, maxWidth: '100%' },
  content: { paddingHorizontal: ui.space[6], paddingVertical: ui.space[4] },
  frame: { minHeight: 96, maxHeight: 220 },
  input: { minHeight: 72, textAlignVertical: 'top' },
});
