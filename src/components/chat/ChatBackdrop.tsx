/** The gradient or picture that a theme shows behind conversations. */
import { Image } from 'expo-image';
import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GradientFill } from '@/components/ui/GradientFill';
import { isMacTauri } from '@/components/ui/window/hostWindow';
import { useThemeStore } from '@/theme/themeStore';
import { variantFor } from '@/theme/themeVariants';

export const ChatBackdrop = memo(function ChatBackdrop() {
  const backdrop = useChatBackdrop();
  if (!backdrop) return null;
  return (
    <View style={[styles.layer, isMacTauri() && styles.opaque]} testID="chat-backdrop">
      {backdrop.kind === 'gradient' ? (
        <GradientFill colors={[backdrop.from, backdrop.to]} angle={backdrop.angle} />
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

/** True if the theme has a backdrop, over which headers and the composer are transparent. */
export function useHasChatBackdrop(): boolean {
  return useChatBackdrop() !== null;
}

/** Null for a solid colour, which is part of the theme itself. */
function useChatBackdrop() {
  const appearance = useUnistyles().theme.dark ? 'dark' : 'light';
  const chat = useThemeStore(({ spec, draft }) => variantFor(draft ?? spec, appearance).chat);
  return chat && chat.kind !== 'solid' ? chat : null;
}

const FILL = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;

const styles = StyleSheet.create((theme) => ({
  layer: { ...FILL, overflow: 'hidden', pointerEvents: 'none' },
  // On macOS, the desktop window itself is translucent.
  opaque: { backgroundColor: theme.colors.surface },
  scrim: { ...FILL, backgroundColor: theme.colors.chat.scrim },
}));
