import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { Animated, Easing, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { WindowLayout } from '@/components/ui/layout/computeLayout';

const SLIDE_MS = 260;

/** The place at the window's right over which the desktop host lays its browser view. It slides in when it comes. */
export function BrowserPaneColumn({
  pane: { width, reservesColumn },
  areaRef,
  onSlidIn,
  children,
}: {
  pane: WindowLayout['pane'];
  areaRef: (node: unknown) => void;
  onSlidIn: () => void;
  children: ReactNode;
}) {
  const [slide] = useState(() => new Animated.Value(0));
  const slidIn = useEffectEvent(onSlidIn);
  useEffect(() => {
    const easing = Easing.out(Easing.cubic);
    const opening = Animated.timing(slide, {
      toValue: 1,
      duration: SLIDE_MS,
      easing,
      useNativeDriver: false,
    });
    opening.start(({ finished }) => finished && slidIn());
    return () => opening.stop();
  }, [slide]);

  const translateX = slide.interpolate({ inputRange: [0, 1], outputRange: [width, 0] });
  return (
    <View style={[{ width }, !reservesColumn && styles.over]}>
      <Animated.View style={{ flex: 1, transform: [{ translateX }] }}>
        <View ref={areaRef} style={styles.area} testID="browser-pane-area" />
        {children}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  over: { position: 'absolute', top: 0, right: 0, bottom: 0 },
  area: {
    flex: 1,
    borderLeftWidth: StyleSheet.hairlineWidth,
    borderLeftColor: theme.colors.divider,
    backgroundColor: theme.colors.surface,
  },
}));
