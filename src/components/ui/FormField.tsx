/** A text input with a border, and the labelled column for any control of a form. */
import { type ReactNode, type Ref, use, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { type StyleProp, TextInput, type TextInputProps, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { canHover } from '@/platform/canHover';
import { placeCaretAtEnd } from '@/platform/textField';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { ControlLabel } from './controlLabel';
import { FormSubmit } from './formSubmit';
import { useDialogWords } from './modalCard/dialogWords';
import { FailureText } from './StatusText';
import { Text } from './Text';

const MULTILINE_MIN_HEIGHT = 72;

export type FormFieldProps = {
  label?: string;
  children?: ReactNode;
  hint?: string;
  /** Replaces the hint. */
  error?: string;
  style?: StyleProp<ViewStyle>;
};

export function FormField({ label, children, hint, error, style }: FormFieldProps) {
  return (
    <View style={[styles.field, style]}>
      {!!label && <Text style={styles.label}>{label}</Text>}
      <ControlLabel value={label}>{children}</ControlLabel>
      {error ? (
        <FailureText style={ui.type.caption}>{error}</FailureText>
      ) : (
        !!hint && <Text style={styles.note}>{hint}</Text>
      )}
    </View>
  );
}

export type TextFieldProps = Omit<TextInputProps, 'onBlur'> & {
  ref?: Ref<TextInput>;
  /** Takes over what was typed. Enter does too, and leaves the focus where it is unless it closes a keyboard. */
  onBlur?: () => void;
  /** Any truthy value marks the border. The error's text is shown by the `FormField` around the input. */
  error?: unknown;
  containerStyle?: StyleProp<ViewStyle>;
};

export function TextField({
  ref,
  multiline = false,
  autoFocus = false,
  error,
  containerStyle,
  style,
  ...rest
}: TextFieldProps) {
  const input = useRef<TextInput>(null);
  useImperativeHandle<TextInput | null, TextInput | null>(ref, () => input.current, []);
  useLayoutEffect(() => {
    if (autoFocus) placeCaretAtEnd(input.current);
  }, [autoFocus]);
  const { theme } = useUnistyles();
  const label = use(ControlLabel);
  const submit = use(FormSubmit);
  const { noteTyping } = useDialogWords();
  const pressEnter = () => {
    rest.onBlur?.();
    submit?.();
  };
  const look = theme.dark
    ? { backgroundColor: 'rgba(255,255,255,0.06)', borderColor: 'rgba(255,255,255,0.11)' }
    : { backgroundColor: 'rgba(0,0,0,0.045)', borderColor: 'rgba(0,0,0,0.09)' };
  return (
    <View
      style={[
        styles.shell,
        look,
        multiline && styles.multilineShell,
        !!error && { borderColor: theme.colors.warningCritical },
        containerStyle,
      ]}
    >
      <TextInput
        accessibilityLabel={label}
        aria-invalid={!!error}
        placeholderTextColor={theme.colors.input.placeholder}
        // Enter closes an on-screen keyboard. Elsewhere, whoever has made a mistake goes on typing.
        blurOnSubmit={!multiline && !canHover}
        onSubmitEditing={canHover && !multiline ? pressEnter : undefined}
        {...rest}
        ref={input}
        autoFocus={autoFocus}
        onChangeText={(text) => {
          noteTyping?.(true);
          rest.onChangeText?.(text);
        }}
        multiline={multiline}
        style={[styles.input, multiline && styles.multilineInput, style]}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  field: { gap: ui.space[2] },
  label: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textSecondary },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
  shell: {
    width: '100%',
    minHeight: ui.control.input,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: ui.radius.control,
    overflow: 'hidden',
  },
  multilineShell: { minHeight: MULTILINE_MIN_HEIGHT },
  input: {
    ...ui.type.body,
    ...Typography.default(),
    flex: 1,
    width: '100%',
    minHeight: ui.control.input,
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    color: theme.colors.text,
    // The caret shows the focus. Without this, browsers draw their own outline, whatever its width.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  multilineInput: {
    minHeight: MULTILINE_MIN_HEIGHT,
    paddingVertical: ui.space[3],
    textAlignVertical: 'top',
  },
}));
