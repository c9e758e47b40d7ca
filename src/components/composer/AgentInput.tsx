/** The composer. Today it is a text field that sends, and stops the agent: no attachments, pickers or dictation. */

import { type ReactNode, type Ref, useState } from 'react';
import { type TextInput, type TextInputKeyPressEvent, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GrowingTextInput } from '@/components/ui/GrowingTextInput';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';

const MAX_LINES = 8;
const BUTTON_SIZE = 36;
const FIELD_PADDING = (BUTTON_SIZE - ui.type.input.lineHeight) / 2;

type AgentInputProps = {
  value: string;
  onChangeText: (text: string) => void;
  placeholder: string;
  /** Writing stays possible. */
  isSendDisabled: boolean;
  onSend: () => void;
  showAbortButton: boolean;
  onAbort: () => void;
  /** Stands above the field. */
  children?: ReactNode;
  ref?: Ref<TextInput>;
};

export function AgentInput({
  value,
  onChangeText,
  placeholder,
  isSendDisabled,
  onSend,
  showAbortButton,
  onAbort,
  children,
  ref,
}: AgentInputProps) {
  const { colors } = useUnistyles().theme;
  const [focused, setFocused] = useState(false);
  const hasText = value.trim() !== '';
  const canSend = hasText && !isSendDisabled;

  const sendOnEnter = (event: TextInputKeyPressEvent) => {
    if (!isDesktopWeb() || !isPlainEnter(event.nativeEvent)) return;
    event.preventDefault();
    if (canSend) onSend();
  };

  return (
    <View style={[styles.panel, focused && styles.focused]}>
      {children}
      <View style={styles.row}>
        <GrowingTextInput
          ref={ref}
          accessibilityLabel={t('session.inputPlaceholder')}
          onBlur={() => setFocused(false)}
          onChangeText={onChangeText}
          onFocus={() => setFocused(true)}
          onKeyPress={sendOnEnter}
          placeholder={placeholder}
          placeholderTextColor={colors.input.placeholder}
          style={styles.field}
          testID="composer-input"
          value={value}
        />
        {showAbortButton && (
          <RoundAction icon="stop" label={t('i18nWobba.stop')} onPress={onAbort} testID="composer-stop" />
        )}
        {(hasText || !showAbortButton) && (
          <RoundAction
            icon="arrow-up"
            label={t('i18nWobba.send')}
            disabled={!canSend}
            onPress={onSend}
            testID="composer-send"
          />
        )}
      </View>
    </View>
  );
}

/** The Enter that ends a word of an input method sends nothing. Safari tells it only by its key code. */
function isPlainEnter(key: object): boolean {
  return (
    key instanceof KeyboardEvent &&
    key.key === 'Enter' &&
    !key.shiftKey &&
    !key.isComposing &&
    key.keyCode !== 229
  );
}

function RoundAction({
  icon,
  label,
  disabled = false,
  onPress,
  testID,
}: {
  icon: IconName;
  label: string;
  disabled?: boolean;
  onPress: () => void;
  testID: string;
}) {
  const { accent } = useUnistyles().theme.colors;
  return (
    <PlainPressable
      accessibilityLabel={label}
      disabled={disabled}
      hitSlop={ui.space[1]}
      onPress={onPress}
      style={[styles.button, disabled && { opacity: 0.2 }]}
      testID={testID}
    >
      <Icon name={icon} size={icon === 'stop' ? 16 : 20} color={accent.on} />
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: {
    borderRadius: ui.radius.dialog,
    borderWidth: 1,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.chat.composerBackground,
  },
  focused: { borderColor: theme.colors.input.placeholder },
  row: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    gap: ui.space[2],
    padding: 6,
    paddingLeft: ui.space[4],
  },
  field: {
    ...ui.type.input,
    ...Typography.default(),
    flex: 1,
    minHeight: BUTTON_SIZE,
    maxHeight: MAX_LINES * ui.type.input.lineHeight + 2 * FIELD_PADDING,
    paddingHorizontal: 0,
    paddingTop: FIELD_PADDING,
    paddingBottom: FIELD_PADDING,
    color: theme.colors.input.text,
    _web: { outlineStyle: 'none' },
  },
  button: {
    width: BUTTON_SIZE,
    height: BUTTON_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.accent.base,
  },
}));
