/** A check box with a label. A press anywhere on the row toggles it. */
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { touchSize } from './hitArea';
import { Icon, type IconName } from './icons/Icon';
import { Text } from './Text';

const BOX_SIZE = 20;

export type CheckboxRowProps = {
  icon?: IconName;
  label: string;
  hint?: string;
  checked: boolean;
  onChange: (checked: boolean) => void;
  disabled?: boolean;
  testID?: string;
};

export function CheckboxRow({
  icon,
  label,
  hint,
  checked,
  onChange,
  disabled = false,
  testID,
}: CheckboxRowProps) {
  const { colors } = useUnistyles().theme;
  const toggle = () => onChange(!checked);
  // React Native for Web presses with the space bar only what has the role of a button.
  const spaceBar = {
    onKeyDown: (event: { key: string; preventDefault(): void }) => {
      if (event.key !== ' ' || disabled) return;
      event.preventDefault();
      toggle();
    },
  };
  return (
    <Pressable
      {...spaceBar}
      role="checkbox"
      aria-checked={checked}
      disabled={disabled}
      onPress={toggle}
      style={({ pressed }) => [styles.row, pressed && styles.pressed, disabled && styles.disabled]}
      testID={testID}
    >
      <View style={[styles.box, checked && styles.checkedBox]}>
        {checked && <Icon name="checkmark" size={14} color={colors.surface} />}
      </View>
      {icon && <Icon name={icon} size={16} color={colors.textSecondary} />}
      <View style={styles.words}>
        <Text style={styles.label}>{label}</Text>
        {!!hint && <Text style={styles.hint}>{hint}</Text>}
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    minHeight: touchSize(ui.control.default),
    paddingVertical: ui.space[1],
    borderRadius: ui.space[1],
  },
  pressed: { backgroundColor: theme.colors.surfacePressed },
  disabled: { opacity: 0.48 },
  box: {
    width: BOX_SIZE,
    height: BOX_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.space[1],
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.textSecondary,
  },
  checkedBox: { borderColor: theme.colors.text, backgroundColor: theme.colors.text },
  words: { flex: 1 },
  label: { ...ui.type.bodySmall, color: theme.colors.text },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
