/** A labelled text field. */
import { TextInput, type TextInputProps, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { Text } from './Text';

export type TextFieldProps = TextInputProps & { label: string };

export function TextField({ label, style, ...rest }: TextFieldProps) {
  const { theme } = useUnistyles();
  return (
    <View style={styles.field}>
      <Text style={styles.label}>{label}</Text>
      <TextInput
        {...rest}
        accessibilityLabel={label}
        placeholderTextColor={theme.colors.input.placeholder}
        style={[styles.input, style]}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  field: { gap: ui.space[2] },
  label: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textSecondary },
  input: {
    ...ui.type.input,
    ...Typography.default(),
    minHeight: ui.control.input,
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.input.background,
    color: theme.colors.input.text,
  },
}));
