import { useState } from 'react';
import { TextInput } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { useDialogFocus } from '@/hooks/useDialogFocus';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { DialogContent } from './DialogContent';
import type { ModalConfigOf } from './modalManager';

/** Asks for one line of text. */
export function WebPromptModal({
  config,
  onConfirm,
  onClose,
}: {
  config: ModalConfigOf<'prompt'>;
  /** The text as typed, or null when cancelled. */
  onConfirm: (text: string | null) => void;
  onClose: () => void;
}) {
  const { theme } = useUnistyles();
  const [text, setText] = useState(config.defaultValue ?? '');
  const field = useDialogFocus();

  const answer = (value: string | null) => {
    onConfirm(value);
    onClose();
  };

  return (
    <AppModal
      visible
      variant="center"
      dismissOnBackdrop={false}
      hasWords={text !== (config.defaultValue ?? '')}
      avoidKeyboard
      initialFocus={0}
      onClose={() => answer(null)}
    >
      <AppModalHeader title={config.title} />
      <DialogContent message={config.message}>
        <TextInput
          ref={field}
          accessibilityLabel={config.title}
          value={text}
          onChangeText={setText}
          onSubmitEditing={() => answer(text)}
          placeholder={config.placeholder}
          placeholderTextColor={theme.colors.input.placeholder}
          keyboardType={config.inputType === 'secure-text' ? 'default' : config.inputType}
          secureTextEntry={config.inputType === 'secure-text'}
          autoCapitalize="none"
          autoCorrect={false}
          returnKeyType="done"
          style={[styles.field, theme.dark ? styles.darkField : styles.lightField]}
        />
      </DialogContent>
      <AppModalFooter>
        <ModalButton
          label={config.cancelText ?? t('common.cancel')}
          variant="secondary"
          onPress={() => answer(null)}
        />
        <ModalButton label={config.confirmText ?? t('common.ok')} onPress={() => answer(text)} />
      </AppModalFooter>
    </AppModal>
  );
}

const styles = StyleSheet.create((theme) => ({
  field: {
    ...ui.type.body,
    ...Typography.default(),
    width: '100%',
    minHeight: ui.control.input,
    paddingHorizontal: 14,
    paddingVertical: 11,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: ui.radius.control,
    color: theme.colors.text,
    // The browser's own outline ignores its width, so its style must change, too.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  darkField: { backgroundColor: 'rgba(255,255,255,0.07)', borderColor: 'rgba(255,255,255,0.12)' },
  lightField: { backgroundColor: 'rgba(0,0,0,0.045)', borderColor: 'rgba(0,0,0,0.10)' },
}));
