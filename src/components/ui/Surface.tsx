/** The basic card of all pages. */
import type { ReactNode } from 'react';
import { Pressable, type PressableProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import type { ThemeColors } from '@/theme/themeTypes';

/** On pages with the grouped background, "grouped" looks like the cards of lists; "plain" would be darker than the page. */
type SurfaceTone = 'plain' | 'grouped' | 'muted' | 'inset' | 'accent';

export type SurfaceProps = {
  children?: ReactNode;
  tone?: SurfaceTone;
  border?: boolean;
  /** A step of `ui.space`, or 0. */
  padding?: 0 | keyof typeof ui.space;
  testID?: string;
  style?: StyleProp<ViewStyle>;
};

export function Surface({
  children,
  tone = 'plain',
  border = false,
  padding = 4,
  testID,
  style,
}: SurfaceProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View testID={testID} style={[styles.card, cardLook(colors, { tone, border, padding }), style]}>
      {children}
    </View>
  );
}

export type InteractiveSurfaceProps = SurfaceProps &
  Pick<PressableProps, 'disabled' | 'accessibilityActions' | 'onAccessibilityAction'> & {
    onPress?: () => void;
  };

export function InteractiveSurface({
  children,
  tone = 'plain',
  border = false,
  padding = 4,
  style,
  disabled,
  ...rest
}: InteractiveSurfaceProps) {
  const { colors } = useUnistyles().theme;
  return (
    <Pressable
      {...rest}
      accessibilityRole="button"
      disabled={disabled}
      style={({ pressed }) => [
        styles.card,
        cardLook(colors, { tone, border, padding }),
        pressed && { backgroundColor: colors.surfacePressed },
        disabled && styles.disabled,
        style,
      ]}
    >
      {children}
    </Pressable>
  );
}

function cardLook(
  colors: ThemeColors,
  { tone, border, padding }: Required<Pick<SurfaceProps, 'tone' | 'border' | 'padding'>>,
): ViewStyle {
  return {
    backgroundColor: toneColor(colors, tone),
    borderColor: border ? colors.divider : 'transparent',
    padding: padding === 0 ? 0 : ui.space[padding],
  };
}

function toneColor(colors: ThemeColors, tone: SurfaceTone): string {
  switch (tone) {
    case 'plain':
      return colors.surface;
    case 'grouped':
      return colors.groupped.card;
    case 'muted':
      return colors.surfaceHigh;
    case 'inset':
    case 'accent':
      return colors.surfaceHighest;
  }
}

const styles = StyleSheet.create({
  card: { borderRadius: ui.radius.card, borderWidth: StyleSheet.hairlineWidth },
  disabled: { opacity: 0.5 },
});
