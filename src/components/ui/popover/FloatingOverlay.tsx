/*
 * Draws a bordered, rounded card with a shadow around a scroll view. The size limits go on the
 * outer view, so the card is as high as its content until it reaches `maxHeight`, and the rest
 * scrolls. It knows nothing of its position, which the component around it must set.
 */
import { memo, type ReactNode, type Ref } from 'react';
import { ScrollView, type ScrollViewProps, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';

export type FloatingOverlayProps = Pick<ScrollViewProps, 'keyboardShouldPersistTaps'> & {
  children: ReactNode;
  scrollRef?: Ref<ScrollView>;
  maxHeight?: number;
  width?: number;
  showScrollIndicator?: boolean;
};

/** The card of a popover. Content that doesn't fit scrolls. */
export const FloatingOverlay = memo(function FloatingOverlay({
  children,
  scrollRef,
  maxHeight = 240,
  width,
  showScrollIndicator = false,
  keyboardShouldPersistTaps = 'handled',
}: FloatingOverlayProps) {
  const { theme } = useUnistyles();
  return (
    <View style={[styles.card, theme.dark ? styles.darkShadow : styles.lightShadow, { maxHeight, width }]}>
      <ScrollView
        ref={scrollRef}
        keyboardShouldPersistTaps={keyboardShouldPersistTaps}
        showsVerticalScrollIndicator={showScrollIndicator}
      >
        {children}
      </ScrollView>
    </View>
  );
});

/**
 * Hidden overflow cuts the scrolling content off at the rounded corners. The shadow is stronger in
 * a dark theme, where a faint one would hardly show.
 */
const styles = StyleSheet.create((theme) => ({
  card: {
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.surfaceHighest,
  },
  darkShadow: { boxShadow: '0 10px 24px rgba(0,0,0,0.46)' },
  lightShadow: { boxShadow: '0 10px 24px rgba(0,0,0,0.18)' },
}));
