/*
 * Draws the mascot as one image. The colour picks a set from the asset table, and the size, the
 * state and the need to hold still pick the image within that set.
 */
import { Image } from 'expo-image';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useReduceMotion } from '@/hooks/useReduceMotion';
import { type WobbaAvatarState, wobbaMascotKind } from '@/sync/personas/avatarState';
import { nearestWobbaColorKey } from '@/sync/personas/wobbaColors';
import { WOBBA_MASCOT_ASSETS } from './mascotAssets';

/** The mascot that stands for every persona, in the persona's colour. */
export function WobbaMascot({
  color,
  size,
  state = 'idle',
  animate = true,
}: {
  /** Any hex colour. The nearest available one is used. */
  color?: string | null;
  size: number;
  state?: WobbaAvatarState;
  animate?: boolean;
}) {
  // Reduced motion wins over `animate`, so passing true can't bring motion back for a user who has
  // turned it off. The hook stands first in the `||` so that it is called in every render.
  const still = useReduceMotion() || !animate;
  const images = WOBBA_MASCOT_ASSETS[nearestWobbaColorKey(color)];
  return (
    <View aria-hidden style={styles.mascot}>
      <Image
        source={images[wobbaMascotKind(size, state, still)]}
        contentFit="contain"
        cachePolicy="memory-disk"
        transition={0}
        autoplay
        style={{ width: size, height: size }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  mascot: { pointerEvents: 'none' },
});
