import { type Ref, useImperativeHandle, useRef } from 'react';
import {
  Pressable,
  type StyleProp,
  TextInput,
  type TextInputKeyPressEvent,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { canHover } from '@/platform/canHover';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { ActivityIndicator } from './ActivityIndicator';
import { hitArea, touchSize, touchSlop } from './hitArea';
import { Icon } from './icons/Icon';
import { useFoundAnnouncement } from './useFoundAnnouncement';

const CLEAR_SLOP = 8;

export type SearchFieldProps = TextInputProps & {
  ref?: Ref<TextInput | null>;
  value: string;
  onChangeText: (text: string) => void;
  /** By default, clearing calls `onChangeText` with an empty text. */
  onClear?: () => void;
  onSubmit?: () => void;
  /** How much the text has found, which screen readers say. Undefined while that isn't known. */
  found?: number;
  /** Shows a spinner in place of the clear button. */
  loading?: boolean;
  compact?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
};

export function SearchField({
  ref,
  value,
  onChangeText,
  onClear,
  onSubmit,
  found,
  loading = false,
  compact = false,
  containerStyle,
  inputStyle,
  ...rest
}: SearchFieldProps) {
  const { theme } = useUnistyles();
  const { textSecondary, input: colors } = theme.colors;
  const input = useRef<TextInput>(null);
  useImperativeHandle<TextInput | null, TextInput | null>(ref, () => input.current, []);
  const glyphSize = compact ? 14 : 17;
  useFoundAnnouncement(value.trim(), found);

  const clear = () => {
    if (onClear) onClear();
    else onChangeText('');
    // The button disappears with the text, and the focus would disappear with it.
    input.current?.focus();
  };
  const clearOnEscape = ({ nativeEvent }: TextInputKeyPressEvent) => {
    // While a character is being composed, Escape only ends the composing.
    const { key, isComposing }: { key: string; isComposing?: boolean } = nativeEvent;
    if (key === 'Escape' && !isComposing && value) clear();
  };

  return (
    <View style={[styles.shell, compact && styles.compactShell, containerStyle]}>
      <Icon name="search" size={glyphSize} color={textSecondary} />
      <TextInput
        accessibilityLabel={rest.placeholder}
        placeholderTextColor={colors.placeholder}
        onKeyPress={clearOnEscape}
        onSubmitEditing={onSubmit && (() => onSubmit())}
        returnKeyType={onSubmit && 'search'}
        // Enter closes an on-screen keyboard. Elsewhere, the user goes on typing.
        blurOnSubmit={!canHover}
        style={[styles.input, compact && styles.compactInput, inputStyle]}
        {...rest}
        ref={input}
        value={value}
        onChangeText={onChangeText}
      />
      {loading ? (
        <ActivityIndicator size="small" color={textSecondary} />
      ) : (
        value.length > 0 && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('i18nSettings.clear')}
            hitSlop={touchSlop(glyphSize)}
            onPress={clear}
            testID={rest.testID && `${rest.testID}-clear`}
            style={({ pressed }) => [styles.clear, pressed && styles.pressed]}
          >
            <Icon name="close-circle" size={glyphSize} color={textSecondary} />
          </Pressable>
        )
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  shell: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    width: '100%',
    height: ui.control.input,
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    // Forced colours take the background away, and make this visible.
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: theme.colors.surfaceHighest,
  },
  compactShell: { height: ui.control.compact },
  input: {
    ...ui.type.body,
    ...Typography.default(),
    flex: 1,
    minWidth: 0,
    height: '100%',
    paddingVertical: 0,
    color: theme.colors.text,
    // The caret shows the focus. Without this, browsers draw their own outline, whatever its width.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  // For a finger, it reaches beyond the shell.
  compactInput: { ...ui.type.label, height: touchSize(ui.control.compact) },
  clear: { borderRadius: ui.radius.pill, ...hitArea(CLEAR_SLOP) },
  pressed: { opacity: 0.65 },
}));
