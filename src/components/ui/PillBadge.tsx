import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { Text } from './Text';

/** A word about what stands beside it, such as where it comes from. */
export function PillBadge({
  label,
  leading,
  tone = 'neutral',
  wraps = false,
  testID,
}: {
  label: string;
  /** Such as a glyph, or a dot in the colour of a status. */
  leading?: ReactNode;
  /** "accent" stands out, and "muted" steps back. */
  tone?: 'neutral' | 'accent' | 'muted';
  /** For a text that must be read to its end. */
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
