/**
 * Sweeps a band of light over its content, which only gives the shape. Browsers let the band run through the content's
 * box; phones let it run through what the content paints.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { SHIMMER_COLORS, type ShimmerColors } from './shimmerColors';

export type ShimmerViewProps = {
  children?: ReactNode;
  shimmerColors?: ShimmerColors;
  /** How far left of the content the band begins, in percent of the content's width. */
  shimmerWidthPercent?: number;
  /** Of one sweep, in milliseconds. */
  duration?: number;
  style?: StyleProp<ViewStyle>;
};

export function ShimmerView({
  children,
  shimmerColors = SHIMMER_COLORS,
  shimmerWidthPercent = 80,
  duration = 1500,
  style,
}: ShimmerViewProps) {
  const band = useRef<View>(null);
  useEffect(() => {
    const element: unknown = band.current;
    if (!(element instanceof HTMLElement) || matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    const sweep = element.animate?.(
      { transform: [`translateX(-${shimmerWidthPercent}%)`, 'translateX(100%)'] },
      { duration, iterations: Number.POSITIVE_INFINITY },
    );
    return () => sweep?.cancel();
  }, [duration, shimmerWidthPercent]);
  return (
    <View style={[styles.frame, { backgroundColor: shimmerColors[0] }, style]}>
      <View style={styles.shape}>{children}</View>
      <View ref={band} style={styles.band(shimmerColors.join(', '))} />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { overflow: 'hidden' },
  shape: { opacity: 0 },
  band: (colors: string) => ({
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: 0,
    right: 0,
    pointerEvents: 'none',
    _web: { backgroundImage: `linear-gradient(90deg, ${colors})` },
  }),
});
