/** An action of words alone within running content, such as "Show more". */
import type { StyleProp, ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { touchSlop } from './hitArea';
import { PlainPressable } from './PlainPressable';
import { Text } from './Text';

/** This is too low for a finger, so what stands above and below it must leave some room. */
export const TEXT_BUTTON_HEIGHT = 28;

type TextButtonProps = {
  label: string;
  /** For a button that unfolds something. */
  expanded?: boolean;
  /** Gives it the colour of links. */
  isLink?: boolean;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

export function TextButton({ label, expanded, isLink, onPress, style, testID }: TextButtonProps) {
  return (
    <PlainPressable
      aria-expanded={expanded}
      hitSlop={touchSlop(TEXT_BUTTON_HEIGHT)}
      onPress={onPress}
      style={[styles.button, style]}
      testID={testID}
    >
      <Text style={[styles.label, isLink && styles.link]}>{label}</Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  button: { alignSelf: 'flex-start', justifyContent: 'center', minHeight: TEXT_BUTTON_HEIGHT },
  label: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  link: { color: theme.colors.ink.textLink },
}));
