import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { TextField } from '@/components/ui/FormField';
import { useDialogWords } from '@/components/ui/modalCard/dialogWords';
import { GlassCard } from '@/components/ui/modalCard/GlassCard';
import { ModalButton, ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { useSoftKeyboardHeight } from '@/platform/softKeyboard';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** Edits an agent's goal, and stays open until that was saved. */
export function GoalEditModal({
  objective,
  save,
  onClose,
}: {
  /** The current goal. */
  objective: string;
  /** Shows its own errors, and resolves with whether the goal was saved. */
  save: (objective: string) => Promise<boolean>;
  onClose: () => void;
}) {
  const [text, setText] = useState(objective);
  const { titleId } = useDialogWords();
  const { run, busy } = useAction();
  // Otherwise, the keyboard would cover the buttons, and a multi-line field has no key to close it.
  const keyboardHeight = useSoftKeyboardHeight(true);
  const saveAndClose = () => void run(() => save(text.trim()), { onDone: (isSaved) => isSaved && onClose() });
  return (
    <GlassCard style={[styles.card, { marginBottom: keyboardHeight }]} testID="goal-edit">
      <View style={styles.content}>
        <Text id={titleId} role="heading" style={styles.title}>
          {t('i18nOther.editGoal')}
        </Text>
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
        <View style={styles.buttons}>
          <ModalCancelButton busy={busy} onPress={onClose} />
          <ModalButton
            label={t('i18nOther.save')}
            loading={busy}
            disabled={busy || !text.trim()}
            onPress={saveAndClose}
            testID="goal-edit-save"
          />
        </View>
      </View>
    </GlassCard>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { width: 420, maxWidth: '100%' },
  content: { gap: ui.space[3], padding: ui.space[4] },
  title: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  frame: { minHeight: 96, maxHeight: 220 },
  input: { minHeight: 72, textAlignVertical: 'top' },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: ui.space[2] },
}));
