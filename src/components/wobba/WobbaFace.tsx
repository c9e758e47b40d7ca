import { createContext, use } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { WobbaAvatarState } from '@/sync/personas/avatarState';
import { ui } from '@/theme/sizeTokens';
import { WobbaMascot } from './WobbaMascot';

/** The state that the faces inside this context show. */
export const WobbaFaceStateContext = createContext<WobbaAvatarState>('idle');

const MASCOT_SHARE = 0.92;

/** A persona's mascot in a ring of its colour. */
export function WobbaFace({ name, color, size }: { name: string; color?: string | null; size: number }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const ring = { borderColor: color || textSecondary, borderWidth: Math.max(1.5, size / 40) };
  return (
    <View
      role={name ? 'img' : undefined}
      aria-label={name}
      style={[styles.face, ring, { width: size, height: size }]}
    >
      <WobbaMascot color={color} size={Math.round(size * MASCOT_SHARE)} state={use(WobbaFaceStateContext)} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  face: {
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
}));
