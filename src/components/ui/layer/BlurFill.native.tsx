import { BlurView } from 'expo-blur';
import { StyleSheet } from 'react-native';
import { platformName } from '@/platform/runningApp';
import type { BlurFillProps } from './BlurFill';

export type { BlurFillProps };

/**
 * Android blurs only views of the same window, and each dialog has a window of its own, so there the fill
 * only tints.
 */
export const canBlur: boolean = platformName() === 'ios';

export function BlurFill({ intensity, dark }: BlurFillProps) {
  return (
    <BlurView
      intensity={intensity}
      tint={dark ? 'dark' : 'light'}
      pointerEvents="none"
      style={StyleSheet.absoluteFill}
    />
  );
}
