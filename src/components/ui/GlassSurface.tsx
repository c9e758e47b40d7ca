import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatColor, parseColor, withAlpha } from '@/theme/colorMath';
import { ui } from '@/theme/sizeTokens';
import { hitArea } from './hitArea';
import { BlurFill, canBlur } from './layer/BlurFill';
import { PlainPressable } from './PlainPressable';

const ACTION_SLOP = 6;
const BLUR = 45;
/** Opacity of the theme's glass colour over the blur, which adds a tint of its own. */
const FILL_OPACITY = 0.55;

/**
 * A surface that blurs what lies beneath it, or hides it if the platform can't blur. The caller sets size and
 * corners.
 */
export function GlassSurface({ style, children }: { style?: StyleProp<ViewStyle>; children?: ReactNode }) {
  const { dark } = useUnistyles().theme;
  return (
    <View style={[styles.surface, style]}>
      <View style={styles.glass}>
        {canBlur && <BlurFill intensity={BLUR} dark={dark} />}
        <View style={styles.fill} />
      </View>
      {children}
    </View>
  );
}

/** A round button on glass. */
export function GlassAction({
  label,
  onPress,
  children,
  testID,
}: {
  /** For screen readers. */
  label: string;
  onPress: () => void;
  children: ReactNode;
  testID?: string;
}) {
  return (
    <PlainPressable
      accessibilityLabel={label}
      hitSlop={ACTION_SLOP}
      onPress={onPress}
      style={styles.action}
      testID={testID}
    >
      {children}
    </PlainPressable>
  );
}

const FILLING = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;

function opaque(color: string): string {
  const parsed = parseColor(color);
  return parsed ? formatColor(withAlpha(parsed, 1)) : color;
}

const styles = StyleSheet.create((theme) => ({
  surface: {
    overflow: 'hidden',
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.overlay.glassBorder,
  },
  // In a browser, content without a `position` would otherwise lie beneath it.
  glass: { ...FILLING, zIndex: -1, pointerEvents: 'none' },
  fill: canBlur
    ? { ...FILLING, backgroundColor: theme.colors.overlay.glass, opacity: FILL_OPACITY }
    : { ...FILLING, backgroundColor: opaque(theme.colors.overlay.glass) },
  action: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    ...hitArea(ACTION_SLOP),
  },
}));
