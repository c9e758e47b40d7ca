/** A status: a dot in its colour, beside a text that stays readable on every background. */
import type { ReactNode } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import type { ThemeColors } from '@/theme/themeTypes';
import { Icon } from './icons/Icon';
import { StatusDot } from './StatusDot';
import { Text } from './Text';

export type StatusTone = 'good' | 'busy' | 'warning' | 'error' | 'off';

export function statusColor({ status, box }: ThemeColors, tone: StatusTone): string {
  switch (tone) {
    case 'good':
      return status.connected;
    case 'busy':
      return status.connecting;
    case 'warning':
      return box.warning.text;
    case 'error':
      return status.error;
    case 'off':
      return status.disconnected;
  }
}

type Props = {
  children: ReactNode;
  numberOfLines?: number;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  testID?: string;
};

export function StatusText({
  tone,
  isPulsing,
  children,
  numberOfLines = 1,
  style,
  textStyle,
  testID,
}: Props & { tone: StatusTone; isPulsing?: boolean }) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={[styles.line, styles.centred, style]} testID={testID}>
      <StatusDot color={statusColor(colors, tone)} isPulsing={isPulsing} />
      <Text numberOfLines={numberOfLines} style={[styles.text, textStyle]}>
        {children}
      </Text>
    </View>
  );
}

/** A failure, described in a sentence where it happened. Screen readers announce it at once. */
export function FailureText({ children, numberOfLines, style, textStyle, testID }: Props) {
  const { colors } = useUnistyles().theme;
  return (
    <View role="alert" style={[styles.line, style]} testID={testID}>
      <Icon name="alert-circle-outline" size={ui.space[4]} color={colors.status.error} style={styles.glyph} />
      <Text selectable numberOfLines={numberOfLines} style={[styles.text, styles.failure, textStyle]}>
        {children}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  line: { flexDirection: 'row', gap: ui.space[2], maxWidth: '100%' },
  centred: { alignItems: 'center' },
  glyph: { marginTop: 2 },
  // Without a minimum width of 0, a long path or address would run out of the line.
  text: { ...ui.type.label, flexShrink: 1, minWidth: 0, color: theme.colors.textSecondary },
  failure: { ...ui.type.secondary, color: theme.colors.text },
}));
