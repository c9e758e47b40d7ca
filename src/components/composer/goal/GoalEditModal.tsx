import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { TextField } from '@/components/ui/FormField';
import { AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { GlassCard } from '@/components/ui/modalCard/GlassCard';
import { ModalButton, ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { useAction } from '@/hooks/useAction';
import { useSoftKeyboardHeight } from '@/platform/softKeyboard';
import { ui } from '@/theme/sizeTokens';

/** Asks for an agent's goal, and stays open until that was saved. */
export function GoalEditModal({
  title,
  hint,
  placeholder,
  saveLabel,
  objective = '',
  save,
  onClose,
}: {
  title: string;
  hint?: string;
  placeholder: string;
  saveLabel: string;
  /** The current goal. */
  objective?: string;
  /** Shows its own errors, and resolves with whether the goal was saved. */
  save: (objective: string) => Promise<boolean>;
  onClose: () => void;
}) {
  const [text, setText] = useState(objective);
  const { run, busy } = useAction();
  // Otherwise, the keyboard would cover the buttons, and a multi-line field has no key to close it.
  const keyboardHeight = useSoftKeyboardHeight(true);
  const saveAndClose = () => void run(() => save(text.trim()), { onDone: (isSaved) => isSaved && onClose() });
  return (
    <GlassCard style={[styles.card, { marginBottom: keyboardHeight }]} testID="goal-edit">
      <AppModalHeader title={title} subtitle={hint} />
      <View style={styles.content}>
        <TextField
          autoFocus
          multiline
          numberOfLines={4}
          accessibilityLabel={title}
          value={text}
          onChangeText={setText}
          placeholder={placeholder}
          containerStyle={styles.frame}
          style={styles.input}
          testID="goal-edit-objective"
        />
      </View>
      <AppModalFooter>
        <ModalCancelButton busy={busy} onPress={onClose} />
        <ModalButton
          label={saveLabel}
          loading={busy}
          disabled={busy || !text.trim()}
          onPress={saveAndClose}
          testID="goal-edit-save"
        />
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
