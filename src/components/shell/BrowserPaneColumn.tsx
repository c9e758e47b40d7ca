/*
 * Draws a column of the pane's width and moves its content horizontally within it. The phase picks
 * where the content goes, one animated value carries it there, and `onRest` is told once it
 * arrives. The chrome and the area's view appear only while there is a session; the area itself is
 * always mounted, so `areaRef` has an element to hold from the start.
 */
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { Animated, Easing, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { WindowLayout } from '@/components/ui/layout/computeLayout';
import { onDemand } from '@/components/ui/onDemand';
import type { PaneSlide } from './usePaneSlide';

const PaneChrome = onDemand(
  async () => (await import('@/components/browserPane/CefBrowserPaneChrome')).CefBrowserPaneChrome,
);
const PaneAreaView = onDemand(
  async () => (await import('@/components/browserPane/PaneAreaView')).PaneAreaView,
);

const SLIDE_MS = 260;

/** The area at the right of the window over which the desktop host draws its browser view. It slides in and out. */
export function BrowserPaneColumn({
  pane: { width, reservesColumn },
  slide: { phase, sessionId, onRest },
  areaRef,
  children,
}: {
  pane: WindowLayout['pane'];
  slide: PaneSlide;
  areaRef: (node: unknown) => void;
  children: ReactNode;
}) {
  const [position] = useState(() => new Animated.Value(0));
  // Calls the latest `onRest` without being a dependency, so a new callback from a render doesn't
  // restart a slide under way.
  const rest = useEffectEvent(onRest);
  const isWanted = phase !== 'closing';
  useEffect(() => {
    const slide = Animated.timing(position, {
      toValue: isWanted ? 1 : 0,
      duration: SLIDE_MS,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: false,
    });
    // A slide that the cleanup stops reports `finished` as false, so reversing halfway doesn't
    // count as a rest. The next slide starts from the value reached.
    slide.start(({ finished }) => finished && rest());
    return () => slide.stop();
  }, [position, isWanted]);

  // With a width of 400, position 0 puts the content 400 to the right, 0.5 puts it 200, and 1 puts
  // it in place.
  const translateX = position.interpolate({ inputRange: [0, 1], outputRange: [width, 0] });
  return (
    <View style={[{ width }, !reservesColumn && styles.over]}>
      <Animated.View style={[styles.pane, { transform: [{ translateX }] }]}>
        {sessionId && <PaneChrome sessionId={sessionId} width={width} coversChat={!reservesColumn} />}
        <View ref={areaRef} style={styles.area} testID="browser-pane-area">
          {sessionId && <PaneAreaView sessionId={sessionId} />}
        </View>
        {children}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  // The host's view covers the sidebar too.
  over: { position: 'absolute', top: 0, right: 0, bottom: 0, zIndex: 2 },
  pane: {
    flex: 1,
    borderLeftWidth: StyleSheet.hairlineWidth,
    borderLeftColor: theme.colors.divider,
    backgroundColor: theme.colors.surface,
  },
  area: { flex: 1 },
}));
