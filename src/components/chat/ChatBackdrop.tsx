/** The gradient or picture that a theme lays behind conversations. */
import { Image } from 'expo-image';
import { memo, useId } from 'react';
import { View } from 'react-native';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { isMacTauri } from '@/components/ui/window/hostWindow';
import { useThemeStore } from '@/theme/themeStore';
import { variantFor } from '@/theme/themeVariants';

export const ChatBackdrop = memo(function ChatBackdrop() {
  const backdrop = useChatBackdrop();
  if (!backdrop) return null;
  return (
    <View style={[styles.layer, isMacTauri() && styles.opaque]} testID="chat-backdrop">
      {backdrop.kind === 'gradient' ? (
        <Gradient from={backdrop.from} to={backdrop.to} angle={backdrop.angle} />
      ) : (
        <>
          <Image
            source={{ uri: backdrop.uri }}
            contentFit="cover"
            cachePolicy="memory-disk"
            transition={0}
            style={FILL}
          />
          {backdrop.dim > 0 && <View style={[FILL, { backgroundColor: 'black', opacity: backdrop.dim }]} />}
        </>
      )}
      <View style={styles.scrim} />
    </View>
  );
});

/** Headers and the composer are transparent over one. */
export function useHasChatBackdrop(): boolean {
  return useChatBackdrop() !== null;
}

/** In unit coordinates of the layer: 180 degrees run from top to bottom, 90 from left to right. */
function gradientPoints(angle: number) {
  const radians = ((angle - 90) * Math.PI) / 180;
  const dx = Math.cos(radians) / 2;
  const dy = Math.sin(radians) / 2;
  return { start: { x: 0.5 - dx, y: 0.5 - dy }, end: { x: 0.5 + dx, y: 0.5 + dy } };
}

/** A solid colour is part of the theme itself. */
function useChatBackdrop() {
  const appearance = useUnistyles().theme.dark ? 'dark' : 'light';
  const chat = useThemeStore(({ spec, draft }) => variantFor(draft ?? spec, appearance).chat);
  return chat && chat.kind !== 'solid' ? chat : null;
}

function Gradient({ from, to, angle }: { from: string; to: string; angle: number }) {
  const id = useId();
  const { start, end } = gradientPoints(angle);
  return (
    <Svg width="100%" height="100%" aria-hidden>
      <Defs>
        <LinearGradient id={id} x1={start.x} y1={start.y} x2={end.x} y2={end.y}>
          <Stop offset={0} stopColor={from} />
          <Stop offset={1} stopColor={to} />
        </LinearGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${id})`} />
    </Svg>
  );
}

const FILL = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;

const styles = StyleSheet.create((theme) => ({
  layer: { ...FILL, overflow: 'hidden', pointerEvents: 'none' },
  // The window itself is translucent there.
  opaque: { backgroundColor: theme.colors.surface },
  scrim: { ...FILL, backgroundColor: theme.colors.chat.scrim },
}));
