/** The remaining part of a quota. If it needs attention, a coloured dot precedes the text. */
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
  /** If it is missing or the quotas' grey, nothing needs attention. */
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
