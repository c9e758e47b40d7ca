import MaskedView from '@react-native-masked-view/masked-view';
import { useState } from 'react';
import { View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { StyleSheet } from 'react-native-unistyles';
import type { ShimmerViewProps } from './ShimmerView';
import { SHIMMER_COLORS } from './shimmerColors';

export type { ShimmerViewProps };

export function ShimmerView({
  children,
  shimmerColors = SHIMMER_COLORS,
  shimmerWidthPercent = 80,
  duration = 1500,
  style,
}: ShimmerViewProps) {
  const [width, setWidth] = useState(0);
  const still = useReducedMotion();
  const sweep = {
    animationName: {
      from: { transform: [{ translateX: (-width * shimmerWidthPercent) / 100 }] },
      to: { transform: [{ translateX: width }] },
    },
    animationDuration: duration,
    animationTimingFunction: 'linear',
    animationIterationCount: 'infinite',
    animationPlayState: still ? 'paused' : 'running',
  } as const;
  const gradient = { experimental_backgroundImage: `linear-gradient(90deg, ${shimmerColors.join(', ')})` };
  return (
    <View style={style} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      <View style={styles.shape}>{children}</View>
      <MaskedView style={styles.overlay} maskElement={<View>{children}</View>}>
        <View style={[styles.overlay, { backgroundColor: shimmerColors[0] }]} />
        <Animated.View style={[styles.overlay, gradient, sweep]} />
      </MaskedView>
    </View>
  );
}

const styles = StyleSheet.create({
  shape: { opacity: 0 },
  overlay: { position: 'absolute', top: 0, bottom: 0, left: 0, right: 0, pointerEvents: 'none' },
});
