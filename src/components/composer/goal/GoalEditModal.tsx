import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { TextField } from '@/components/ui/FormField';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useSoftKeyboardHeight } from '@/platform/softKeyboard';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

export function GoalEditModal({
  objective,
  onSave,
  onClose,
}: {
  objective: string;
  onSave: (objective: string) => void;
  onClose: () => void;
}) {
  const [text, setText] = useState(objective);
  // The buttons would lie behind the keyboard, which a field of several lines has no key to close.
  const keyboardHeight = useSoftKeyboardHeight(true);
  const save = () => {
    onSave(text.trim());
    onClose();
  };
  return (
    <Surface border style={[styles.card, { marginBottom: keyboardHeight }]} testID="goal-edit">
      <Text accessibilityRole="header" style={styles.title}>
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
        <ModalButton variant="secondary" label={t('i18nOther.cancel')} onPress={onClose} />
        <ModalButton label={t('i18nOther.save')} disabled={!text.trim()} onPress={save} />
      </View>
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { width: 420, maxWidth: '92%', alignSelf: 'center', gap: ui.space[3] },
  title: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  frame: { minHeight: 96, maxHeight: 220 },
  input: { minHeight: 72, textAlignVertical: 'top' },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: ui.space[2] },
}));
