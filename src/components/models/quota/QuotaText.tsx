/** What is left of a quota or a balance, in the colour of how much that is. */
import type { StyleProp, TextStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';

export function QuotaText({
  color,
  numberOfLines,
  style,
  children,
  testID,
}: {
  /** Without it, the text has the colour of its style. */
  color?: string | null;
  numberOfLines?: number;
  style?: StyleProp<TextStyle>;
  children: string;
  testID?: string;
}) {
  const { colors } = useUnistyles().theme;
  return (
    <Text
      numberOfLines={numberOfLines}
      style={[styles.text, style, !!color && { color: inkOf(color, colors) }]}
      testID={testID}
    >
      {children}
    </Text>
  );
}

const styles = StyleSheet.create((theme) => ({
  text: { ...ui.type.caption, flexShrink: 1, color: theme.colors.textSecondary },
}));
