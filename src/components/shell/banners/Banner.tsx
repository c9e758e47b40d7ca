/** The cards at the top of the window. Several of them are stacked, so none hides another. */
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { setBannersBottom } from '@/components/ui/layout/bannersBottom';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useWindowValue } from '@/hooks/useWindowValue';
import { useSoftKeyboardHeight } from '@/platform/softKeyboard';
import { ui } from '@/theme/sizeTokens';

/**
 * How far the highest header reaches below the safe area: on phones the persona's face with its name, in wide
 * windows a page's title.
 */
const HEADER_BOTTOM = { phone: 96, wide: 126 };
/**
 * In a lower window, as above the keyboard of a phone that lies on its side, a card below the header would cover the
 * composer.
 */
const ROOM_BELOW_HEADER = 270;

export function BannerColumn({ children }: { children: ReactNode }) {
  const safeTop = useSafeAreaInsets().top;
  const header = HEADER_BOTTOM[useIsTablet() ? 'wide' : 'phone'];
  const keyboard = useSoftKeyboardHeight(true);
  const hasRoom = useWindowValue(({ height }) => height - keyboard >= ROOM_BELOW_HEADER);
  const top = safeTop + (hasRoom ? header : 0) + ui.space[1];
  return (
    // Over the header, a card would cover the page's title and back button.
    <View
      pointerEvents="box-none"
      onLayout={({ nativeEvent: { layout } }) => setBannersBottom(layout.height && top + layout.height)}
      style={[styles.column, { top }]}
    >
      {children}
    </View>
  );
}

export function BannerCard({
  borderColor,
  maxWidth,
  style,
  testID,
  children,
}: {
  borderColor: string;
  maxWidth: number;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children: ReactNode;
}) {
  return (
    <View testID={testID} style={[styles.card, { borderColor, maxWidth }, style]}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  column: { position: 'absolute', left: 0, right: 0, zIndex: 1000, alignItems: 'center', gap: ui.space[2] },
  card: {
    width: '94%',
    gap: ui.space[2],
    padding: ui.space[3],
    borderWidth: 1,
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.surface,
    boxShadow: '0 4px 16px rgba(0, 0, 0, 0.14)',
  },
}));
