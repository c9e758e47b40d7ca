/*
 * Draws randomly made waves whose shapes change with time. React renders the `Path` elements with
 * their colours and widths, but the shapes bypass it: a layout effect writes them straight into
 * the elements through `setPathData`, so a frame needs no render. `onLayout` supplies the size
 * first, and nothing is drawn before that. The map of refs links the rendered elements to the
 * redrawing.
 */
import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import Svg, { G, Path } from 'react-native-svg';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useReduceMotion } from '@/hooks/useReduceMotion';
import { useScreenActive } from '@/hooks/useScreenActive';
import { setPathData } from '@/platform/setPathData';
import { makeWaves, startRedrawing, wavePath } from './waves';

/** Each wave is drawn as a wide, faint glow with a line on top. */
const STROKES = [
  { widthFactor: 4, opacityFactor: 0.25 },
  { widthFactor: 1, opacityFactor: 1 },
];

/** Slowly moving lines that fill their parent. They stop while nobody can see them, and with reduced motion. */
export function AnimatedGeometricBackground() {
  const { dark } = useUnistyles().theme;
  const active = useScreenActive();
  const reducedMotion = useReduceMotion();
  const moving = active && !reducedMotion;
  const [width, setWidth] = useState(0);
  const [height, setHeight] = useState(0);
  // Shapes depend on the time since mounting, not on a count of frames. After a pause of 10
  // seconds, the waves go on from where they would have been by then.
  const [shownAtMs] = useState(() => performance.now());
  // The waves are random, so they must be memoised even without the compiler.
  const waves = useMemo(() => makeWaves(dark), [dark]);
  // The key is the colour followed by the width factor: `red` would give `red4` and `red1`. The
  // waves of one set therefore need different colours.
  const paths = useRef(new Map<string, Path | null>());

  useLayoutEffect(() => {
    if (width === 0) return;
    const redraw = () => {
      const seconds = (performance.now() - shownAtMs) / 1000;
      for (const wave of waves) {
        const data = wavePath(wave, width, height, seconds);
        for (const { widthFactor } of STROKES) {
          // React sets a ref to null when its element goes away, so an entry can exist without a
          // path.
          const path = paths.current.get(wave.color + widthFactor);
          if (path) setPathData(path, data);
        }
      }
    };
    // Drawn once even when nothing moves. Otherwise reduced motion would leave the paths at their
    // initial `M0 0`, and a new size would not show.
    redraw();
    return moving ? startRedrawing(redraw) : undefined;
  }, [waves, width, height, moving, shownAtMs]);

  const measure = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    setWidth(layout.width);
    setHeight(layout.height);
  };

  return (
    <View style={styles.layer} onLayout={measure} aria-hidden testID="sign-in-background">
      {width > 0 && (
        <Svg width={width} height={height} fill="none" strokeLinecap="round" strokeLinejoin="round">
          {waves.map(({ color, strokeWidth, opacity }) => (
            <G key={color} stroke={color}>
              {STROKES.map(({ widthFactor, opacityFactor }) => (
                <Path
                  key={widthFactor}
                  ref={(path) => {
                    paths.current.set(color + widthFactor, path);
                  }}
                  d="M0 0"
                  strokeWidth={strokeWidth * widthFactor}
                  strokeOpacity={opacity * opacityFactor}
                />
              ))}
            </G>
          ))}
        </Svg>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { position: 'absolute', inset: 0, overflow: 'hidden', pointerEvents: 'none' },
});
