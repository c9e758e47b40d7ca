/** One answer that can be picked: an option of a question, or the way to a free answer. */
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { revealHidden } from '@/utils/revealHidden';
import { ActivityIndicator } from '../ActivityIndicator';
import { Icon, type IconName } from '../icons/Icon';
import { PlainPressable } from '../PlainPressable';
import { Text } from '../Text';

type ChoiceRole = 'checkbox' | 'radio';

const MARKS = {
  checkbox: { on: 'checkbox', off: 'square-outline' },
  radio: { on: 'radio-button-on', off: 'radio-button-off' },
} as const;

type ChoiceRowProps = {
  role: ChoiceRole;
  /** Replaces the mark that shows whether the row is checked. */
  icon?: IconName;
  label: string;
  /** Stands after the label, such as a recommendation. */
  remark?: string;
  detail: string;
  checked: boolean;
  locked: boolean;
  busy?: boolean;
  onPress: () => void;
  testID: string;
  detailTestID?: string;
  style?: StyleProp<ViewStyle>;
  labelStyle?: StyleProp<TextStyle>;
};

export function ChoiceRow(props: ChoiceRowProps) {
  const { role, label, remark, detail, checked, locked, busy = false, onPress, testID, detailTestID } = props;
  const { theme } = useUnistyles();
  return (
    <PlainPressable
      role={role}
      aria-checked={checked}
      disabled={locked}
      onPress={onPress}
      testID={testID}
      feedback="fill"
      style={[styles.row, checked && styles.checked, props.style]}
    >
      <Icon
        name={props.icon ?? MARKS[role][checked ? 'on' : 'off']}
        size={ui.space[5]}
        color={checked ? theme.colors.text : theme.colors.textSecondary}
      />
      <View style={styles.words}>
        <Text style={[styles.label, props.labelStyle]}>
          {revealHidden(label)}
          {!!remark && <Text style={styles.detail}>{remark}</Text>}
        </Text>
        {detail !== '' && (
          <Text style={styles.detail} testID={detailTestID}>
            {revealHidden(detail)}
          </Text>
        )}
      </View>
      {busy && <ActivityIndicator size="small" />}
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  label: { ...ui.type.body, color: theme.colors.text },
  detail: { ...ui.type.secondary, color: theme.colors.textSecondary },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    minHeight: ui.control.input,
    paddingVertical: ui.space[2],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: 1,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.surface,
  },
  // The answer stays at full strength when the question is locked.
  checked: { opacity: 1, borderColor: theme.colors.text, backgroundColor: theme.colors.surfacePressed },
  words: { flex: 1 },
}));
