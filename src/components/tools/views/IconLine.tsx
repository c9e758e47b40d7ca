import type { ReactNode } from 'react';
import { type StyleProp, type TextStyle, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';

/** More characters than fit on a line. Longer texts would take long to measure. */
const LINE_MAX_CHARS = 500;

type IconLineProps = {
  icon: IconName;
  text: string;
  /** Colour of the glyph and the text; by default that of secondary text. */
  color?: string;
  textStyle?: StyleProp<TextStyle>;
  /** Stands at the end of the line. */
  trailing?: ReactNode;
};

/** One fact of a tool call: a glyph, and its words on one line. */
export function IconLine({ icon, text, color, textStyle, trailing }: IconLineProps) {
  const { colors } = useUnistyles().theme;
  const tint = color ?? colors.textSecondary;
  return (
    <View style={styles.line}>
      <Icon name={icon} size={14} color={tint} />
      <Text numberOfLines={1} style={[styles.text, { color: inkOf(tint, colors) }, textStyle]}>
        {text.slice(0, LINE_MAX_CHARS)}
      </Text>
      {trailing}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 6, maxWidth: '100%' },
  text: { ...ui.type.label, flexShrink: 1 },
});
