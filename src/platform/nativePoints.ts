import { PixelRatio } from 'react-native';

/** The desktop host places its own views by physical pixels. */
export function nativePointsToPhysical(points: number): number {
  return points * PixelRatio.get();
}
