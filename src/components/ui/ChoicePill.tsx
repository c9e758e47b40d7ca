import type { ReactNode } from 'react';
import { Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { chosenState } from './chosenState';
import { touchSlop } from './hitArea';
import { Text } from './Text';

export type ChoicePillProps = {
  label: string;
  selected: boolean;
  onPress: () => void;
  leading?: ReactNode;
  disabled?: boolean;
  testID?: string;
  style?: StyleProp<ViewStyle>;
};

export function ChoicePill({
  label,
  selected,
  onPress,
  leading,
  disabled = false,
  testID,
  style,
}: ChoicePillProps) {
  const { theme } = useUnistyles();
  const { accent, divider } = theme.colors;
  const quiet = theme.dark ? 'rgba(255,255,255,0.06)' : 'rgba(0,0,0,0.045)';
  return (
    <Pressable
      accessibilityRole="button"
      {...chosenState(selected)}
      disabled={disabled}
      hitSlop={touchSlop(ui.control.compact)}
      onPress={onPress}
      testID={testID}
      style={({ pressed }) => [
        styles.pill,
        {
          backgroundColor: selected ? accent.base : quiet,
          borderColor: selected ? 'transparent' : divider,
          opacity: disabled ? 0.45 : pressed ? 0.76 : 1,
        },
        style,
      ]}
    >
      {leading != null && <View style={styles.leading}>{leading}</View>}
      <Text style={[styles.label, selected && styles.selectedLabel]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: ui.control.compact,
    maxWidth: '100%',
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.pill,
    borderWidth: StyleSheet.hairlineWidth,
  },
  leading: { marginRight: ui.space[2] },
  label: { ...ui.type.label, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
  selectedLabel: { color: theme.colors.accent.on },
}));
