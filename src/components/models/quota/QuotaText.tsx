/** What is left of a quota. What needs attention has a dot in the colour of its state. */
import type { ReactNode } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { QUOTA_GREY } from '@/sync/models/quotaTexts';
import { ui } from '@/theme/sizeTokens';

export function QuotaText({
  color,
  numberOfLines,
  style,
  textStyle,
  children,
  testID,
}: {
  /** None, or the quotas' grey, is nothing to worry about. */
  color?: string | null;
  numberOfLines?: number;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  children: ReactNode;
  testID?: string;
}) {
  return (
    <View style={[styles.line, style]} testID={testID}>
      {!!color && color !== QUOTA_GREY && <StatusDot color={color} />}
      <Text numberOfLines={numberOfLines} style={[styles.text, textStyle]}>
        {children}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  line: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], flexShrink: 1, maxWidth: '100%' },
  text: { ...ui.type.caption, flexShrink: 1, color: theme.colors.textSecondary },
}));
