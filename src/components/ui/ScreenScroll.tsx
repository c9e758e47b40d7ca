import type { ReactNode } from 'react';
import { ScrollView, type ScrollViewProps, type StyleProp, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { KeyboardScroll } from './KeyboardScroll';

export type ScreenScrollProps = {
  children?: ReactNode;
  /** Centres content that is shorter than the screen. */
  center?: boolean;
  /** For forms: the focused input stays clear of the soft keyboard, by `bottomOffset` points. */
  keyboard?: boolean;
  bottomOffset?: number;
  /** From `usePullToRefresh`. */
  refreshControl?: ScrollViewProps['refreshControl'];
  style?: StyleProp<ViewStyle>;
  contentContainerStyle?: StyleProp<ViewStyle>;
  testID?: string;
};

/** The scroll view of a screen whose content may not fit. */
export function ScreenScroll({
  children,
  center = false,
  keyboard = false,
  bottomOffset = 96,
  refreshControl,
  style,
  contentContainerStyle,
  testID,
}: ScreenScrollProps) {
  const frame: ScrollViewProps = {
    style: [styles.scroll, style],
    contentContainerStyle: [styles.content, center && styles.centered, contentContainerStyle],
    keyboardShouldPersistTaps: 'handled',
    refreshControl,
    testID,
  };
  return keyboard ? (
    <KeyboardScroll {...frame} bottomOffset={bottomOffset}>
      {children}
    </KeyboardScroll>
  ) : (
    <ScrollView {...frame}>{children}</ScrollView>
  );
}

const styles = StyleSheet.create({
  scroll: { flex: 1 },
  content: { flexGrow: 1 },
  centered: { justifyContent: 'center' },
});
