/** Sweeps a band of light over its content, which only gives the shape: the band shows where the content paints. */
import { type ReactNode, useEffect, useId, useRef } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { animateForever } from '@/components/ui/animateForever';
import { SHIMMER_COLORS, type ShimmerColors } from './shimmerColors';

export type ShimmerViewProps = {
  children?: ReactNode;
  shimmerColors?: ShimmerColors;
  /** How far left of the content the band begins, in percent of the content's width. */
  shimmerWidthPercent?: number;
  /** Duration of one sweep, in milliseconds. */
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
    const sweep = { transform: [`translateX(-${shimmerWidthPercent}%)`, 'translateX(100%)'] };
    return animateForever(band.current, sweep, { duration });
  }, [duration, shimmerWidthPercent]);
  const filterId = useId();
  return (
    <View style={[styles.frame, style]}>
      <View style={styles.shape}>{children}</View>
      <BandInShape id={filterId} />
      <View aria-hidden style={[styles.mask, { filter: `url(#${filterId})` }]}>
        <View style={styles.half}>{children}</View>
        <View style={[styles.half, { backgroundColor: shimmerColors[0] }]}>
          <View ref={band} style={styles.band(shimmerColors.join(', '))} />
        </View>
      </View>
    </View>
  );
}

/**
 * CSS has no mask in the shape of other elements, so this filter draws the lower half only where the upper half paints.
 */
function BandInShape({ id }: { id: string }) {
  return (
    <svg width={0} height={0} style={OUT_OF_FLOW} aria-hidden>
      <filter
        id={id}
        x={0}
        y={0}
        width={1}
        height={1}
        primitiveUnits="objectBoundingBox"
        colorInterpolationFilters="sRGB"
      >
        <feOffset in="SourceGraphic" dx={0} dy={-0.5} result="band" />
        <feComposite in="band" in2="SourceAlpha" operator="in" x={0} y={0} width={1} height={0.5} />
      </filter>
    </svg>
  );
}

const OUT_OF_FLOW = { position: 'absolute' } as const;

const styles = StyleSheet.create({
  frame: { overflow: 'hidden' },
  shape: { opacity: 0 },
  mask: { position: 'absolute', top: 0, left: 0, right: 0, height: '200%', pointerEvents: 'none' },
  half: { height: '50%', overflow: 'hidden' },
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
