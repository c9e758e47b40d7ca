/** A status and a failure in words, in the colour of what they say. */
import type { ReactNode } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import type { ThemeColors } from '@/theme/themeTypes';
import { StatusDot } from './StatusDot';
import { Text } from './Text';

export type StatusTone = 'good' | 'busy' | 'warning' | 'error' | 'off';

type StatusColors = Pick<ThemeColors, 'success' | 'status' | 'warning' | 'warningCritical' | 'textSecondary'>;

function statusColor(colors: StatusColors, tone: StatusTone): string {
  switch (tone) {
    case 'good':
      return colors.success;
    case 'busy':
      return colors.status.connecting;
    case 'warning':
      return colors.warning;
    case 'error':
      return colors.warningCritical;
    case 'off':
      return colors.textSecondary;
  }
}

export function StatusText({
  tone,
  hasDot = false,
  isPulsing,
  children,
  numberOfLines = 1,
  style,
  textStyle,
  testID,
}: {
  tone: StatusTone;
  hasDot?: boolean;
  isPulsing?: boolean;
  children: ReactNode;
  numberOfLines?: number;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  testID?: string;
}) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={[styles.line, style]} testID={testID}>
      {hasDot && <StatusDot color={statusColor(colors, tone)} isPulsing={isPulsing} />}
      <Text
        numberOfLines={numberOfLines}
        style={[styles.text, { color: statusColor({ ...colors, ...colors.ink }, tone) }, textStyle]}
      >
        {children}
      </Text>
    </View>
  );
}

export type FailureTextProps = {
  color?: 'warningCritical' | 'textDestructive';
  children: ReactNode;
  numberOfLines?: number;
  style?: StyleProp<TextStyle>;
  testID?: string;
};

/** A failure, described in a sentence where it happened. Screen readers announce it at once. */
export function FailureText({
  color = 'warningCritical',
  children,
  numberOfLines,
  style,
  testID,
}: FailureTextProps) {
  return (
    <Text
      role="alert"
      selectable
      numberOfLines={numberOfLines}
      style={[styles.failure, styles[color], style]}
      testID={testID}
    >
      {children}
    </Text>
  );
}

const styles = StyleSheet.create((theme) => ({
  line: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], maxWidth: '100%' },
  // Without a minimum width of 0, a long path or address would run out of the line.
  text: { ...ui.type.label, flexShrink: 1, minWidth: 0 },
  failure: ui.type.secondary,
  warningCritical: { color: theme.colors.ink.warningCritical },
  textDestructive: { color: theme.colors.ink.textDestructive },
}));
