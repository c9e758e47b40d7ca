import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '../icons/Icon';
import { PlainPressable } from '../PlainPressable';
import { Text } from '../Text';
import { popoverListStyles } from './popoverListStyles';

const MARK_SIZE = 16;

/** One entry in a menu that opens in a popover: an action, or a choice if `checked` is set. */
export function MenuRow({
  icon,
  label,
  hint,
  checked,
  disabled = false,
  onPress,
  testID,
}: {
  icon?: IconName;
  label: string;
  hint?: string;
  /** The chosen entry has a check mark in place of its icon. */
  checked?: boolean;
  disabled?: boolean;
  onPress: () => void;
  testID?: string;
}) {
  const { text, textSecondary } = useUnistyles().theme.colors;
  const mark = checked ? 'checkmark' : icon;
  return (
    <PlainPressable
      role={checked === undefined ? 'button' : 'radio'}
      aria-checked={checked}
      disabled={disabled}
      feedback="fill"
      onPress={onPress}
      style={[popoverListStyles.row, disabled && styles.disabled]}
      testID={testID}
    >
      <View style={styles.mark}>
        {mark && <Icon name={mark} size={MARK_SIZE} color={checked ? text : textSecondary} />}
      </View>
      <View style={popoverListStyles.words}>
        <Text style={popoverListStyles.name}>{label}</Text>
        {!!hint && (
          <Text numberOfLines={2} style={popoverListStyles.hint}>
            {hint}
          </Text>
        )}
      </View>
    </PlainPressable>
  );
}

const styles = StyleSheet.create({
  // Rows without a mark keep its room, so that the labels line up.
  mark: { width: MARK_SIZE },
  disabled: { opacity: 0.45 },
});
