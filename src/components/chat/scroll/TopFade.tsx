/** Lets rows scroll out of sight under a translucent header. */
import { Platform, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useHasChatBackdrop } from '../ChatBackdrop';
import { nativeTopFadeStops } from './topFadeStops';

const SOLID_SHARE = 0.4;
const SOLID_SHARE_MAX = 0.85;
const GRADIENT_STYLE = Platform.OS === 'web' ? 'backgroundImage' : 'experimental_backgroundImage';

type TopFadeProps = {
  height: number;
  /** The colour at the top; without one, that of glass. */
  solid?: string;
  right?: number;
  solidHeight?: number;
};

export function TopFade({ height, solid, right = 0, solidHeight }: TopFadeProps) {
  const { theme } = useUnistyles();
  if (height <= 0) return null;
  const share =
    solidHeight === undefined ? SOLID_SHARE : Math.min(SOLID_SHARE_MAX, Math.max(0, solidHeight / height));
  const { colors, locations } = nativeTopFadeStops(solid ?? theme.colors.overlay.glass, share);
  const stops = locations.map((location, index) => `${colors[index]} ${(location * 100).toFixed(1)}%`);
  const gradient = { [GRADIENT_STYLE]: `linear-gradient(${stops.join(', ')})` };
  return <View style={[styles.fade, { height, right }, gradient]} />;
}

/** Undefined over a picture or a gradient, which no single colour matches. */
export function useChatFadeColor(): string | undefined {
  const { theme } = useUnistyles();
  return useHasChatBackdrop() ? undefined : theme.colors.chat.backdrop;
}

const styles = StyleSheet.create({
  fade: { position: 'absolute', top: 0, left: 0, pointerEvents: 'none' },
});
