/** The transcript above the composer, kept clear of the screen's bottom edge and of the soft keyboard. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { useJsTabBarReserve, useWobbaTabBarInset } from '@/components/shell/home/tabBarInset';
import { AboveKeyboard } from './AboveKeyboard';

export function AgentContentView({
  content,
  input,
  below,
}: {
  content: ReactNode;
  /** Stays the same element when `below` comes or goes, so that the soft keyboard stays open. */
  input: ReactNode;
  /** Takes the lower half, and the input moves up to the middle. */
  below?: ReactNode;
}) {
  const { bottom } = useSafeAreaInsets();
  const reserve = useJsTabBarReserve();
  // The tab bar's reserve includes the safe area.
  const edge = Math.max(0, bottom - reserve) + useWobbaTabBarInset();
  return (
    <View style={[styles.fill, { paddingBottom: edge }]}>
      <AboveKeyboard safeBottom={edge} reservedBelow={reserve}>
        <View style={below ? styles.upperHalf : styles.fill}>
          <View style={below ? styles.beforeMiddle : styles.fill}>{content}</View>
          <View testID="composer-area">{input}</View>
        </View>
        {below && <View style={styles.fill}>{below}</View>}
      </AboveKeyboard>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1, minHeight: 0 },
  // It is higher where an open keyboard leaves too little room, and an open menu reaches down over the lower half.
  upperHalf: { minHeight: '50%', zIndex: 1 },
  beforeMiddle: { flexGrow: 1, justifyContent: 'flex-end' },
});
