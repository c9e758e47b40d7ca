/** A row in a list from which one entry is chosen. */
import type { ReactNode, Ref } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { hapticsLight } from '@/platform/haptics';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

export function ChoiceRow({
  mark,
  look = 'check',
  title,
  badges,
  subtitle,
  isChosen,
  disabled,
  onPress,
  ref,
  testID,
}: {
  mark?: ReactNode;
  /** Marks the chosen row by a check mark, by a check mark and a background, or by a radio button. */
  look?: 'check' | 'fill' | 'radio';
  title: string;
  /** Shown after the title. */
  badges?: ReactNode;
  subtitle?: string;
  isChosen: boolean;
  disabled?: boolean;
  onPress: () => void;
  ref?: Ref<View>;
  testID?: string;
}) {
  const { text, radio, ink } = useUnistyles().theme.colors;
  const isRadio = look === 'radio';
  const press = () => {
    hapticsLight();
    onPress();
  };
  return (
    <PlainPressable
      ref={ref}
      role="radio"
      aria-checked={isChosen}
      disabled={disabled}
      feedback="fill"
      onPress={press}
      style={[styles.row, isChosen && look === 'fill' && styles.filled]}
      testID={testID}
    >
      {isRadio && (
        <Icon
          name={isChosen ? 'radio-button-on' : 'radio-button-off'}
          size={20}
          color={isChosen ? radio.active : radio.inactive}
        />
      )}
      {mark}
      <View style={styles.words}>
        <View style={styles.titleLine}>
          <Text
            numberOfLines={2}
            style={[styles.title, isChosen && (isRadio ? { color: ink.radio.active } : semiBoldText())]}
          >
            {title}
          </Text>
          {badges}
        </View>
        {!!subtitle && (
          <Text numberOfLines={2} style={styles.subtitle}>
            {subtitle}
          </Text>
        )}
      </View>
      {/* Every row keeps room for the mark, so that choosing one moves no text. */}
      {!isRadio && (
        <View style={styles.check}>{isChosen && <Icon name="checkmark" size={18} color={text} />}</View>
      )}
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: ui.control.input,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.control,
  },
  filled: { backgroundColor: theme.colors.surfaceSelected },
  words: { flex: 1, minWidth: 0 },
  titleLine: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  title: { ...ui.type.body, flexShrink: 1, color: theme.colors.text },
  subtitle: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  check: { width: 18, height: 18 },
}));
