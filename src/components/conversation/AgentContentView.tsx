/** The transcript above the composer, kept clear of the screen's bottom edge and of the soft keyboard. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { useJsTabBarReserve, useWobbaTabBarInset } from '@/components/shell/home/tabBarInset';
import { AboveKeyboard } from './AboveKeyboard';

export function AgentContentView({ content, input }: { content: ReactNode; input: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  const reserve = useJsTabBarReserve();
  // The tab bar's reserve includes the safe area.
  const edge = Math.max(0, bottom - reserve) + useWobbaTabBarInset();
  return (
    <View style={[styles.fill, { paddingBottom: edge }]}>
      <AboveKeyboard safeBottom={edge} reservedBelow={reserve}>
        <View style={styles.fill}>{content}</View>
        {input}
      </AboveKeyboard>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1, minHeight: 0 },
});
