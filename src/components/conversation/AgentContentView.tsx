/** The transcript above the composer, kept clear of the screen's bottom edge and of the soft keyboard. */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { useJsTabBarReserve, useWobbaTabBarInset } from '@/components/shell/home/tabBarInset';
import { keyboardVisibilitySource } from '@/hooks/useKeyboardVisible';
import { platformName } from '@/platform/runningApp';

export function AgentContentView({ content, input }: { content: ReactNode; input: ReactNode }) {
  const frame = useRef<View>(null);
  const [covered, setCovered] = useState(0);
  const { bottom } = useSafeAreaInsets();
  const edge = Math.max(0, bottom - useJsTabBarReserve()) + useWobbaTabBarInset();

  useEffect(() => {
    const { emitter, show, hide } = keyboardVisibilitySource(platformName());
    // Measured, since a tab bar may lie below, and some systems make the window itself smaller.
    const shown = emitter.addListener(show, ({ endCoordinates }) =>
      frame.current?.measureInWindow((_x, y, _width, height) =>
        setCovered(y + height - endCoordinates.screenY),
      ),
    );
    const hidden = emitter.addListener(hide, () => setCovered(0));
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, []);

  return (
    <View ref={frame} style={[styles.fill, { paddingBottom: Math.max(edge, covered) }]}>
      <View style={styles.fill}>{content}</View>
      {input}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1, minHeight: 0 },
});
