import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { Text } from './Text';

/** A short label for the content beside it, such as "Built-in". */
export function PillBadge({
  label,
  leading,
  tone = 'neutral',
  wraps = false,
  testID,
}: {
  label: string;
  /** For example a glyph, or a dot in the colour of a status. */
  leading?: ReactNode;
  /** "accent" attracts attention, and "muted" avoids it. */
  tone?: 'neutral' | 'accent' | 'muted';
  /** Lets a long text wrap instead of being cut off. */
  wraps?: boolean;
  testID?: string;
}) {
  return (
    <View style={[styles.badge, styles[tone]]} testID={testID}>
      {leading}
      <Text
        numberOfLines={wraps ? undefined : 1}
        style={[styles.label, tone === 'accent' && styles.onAccent]}
      >
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  badge: {
    flexShrink: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    maxWidth: '100%',
    paddingHorizontal: 5,
    borderWidth: 1,
    borderColor: 'transparent',
    borderRadius: ui.radius.pill,
  },
  neutral: { backgroundColor: theme.colors.surfaceRipple },
  accent: { backgroundColor: theme.colors.accent.base },
  muted: { borderColor: theme.colors.overlay.glassBorder },
  label: { ...ui.type.caption, ...semiBoldText(), flexShrink: 1, color: theme.colors.textSecondary },
  onAccent: { color: theme.colors.accent.on },
}));
