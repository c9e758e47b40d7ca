/** Lets the user choose saturation and value on a plane, and the hue on a strip below. */
import { memo, useLayoutEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { GradientFill } from '@/components/ui/GradientFill';
import { OWN_COLOR } from '@/components/ui/ownColor';
import { formatColor, parseColor, type Rgba } from '@/theme/colorMath';
import { type Hsv, hsvToRgb, hueColor, rgbToHsv } from '@/theme/colorPicking';
import { ui } from '@/theme/sizeTokens';
import { useDragArea } from './useDragArea';

const BLACK: Rgba = { r: 0, g: 0, b: 0, a: 1 };
const HUES = ['#ff0000', '#ffff00', '#00ff00', '#00ffff', '#0000ff', '#ff00ff', '#ff0000'];
const TO_WHITE = [
  { color: '#ffffff', opacity: 1 },
  { color: '#ffffff', opacity: 0 },
];
const TO_BLACK = [
  { color: '#000000', opacity: 0 },
  { color: '#000000', opacity: 1 },
];

const PLANE_HEIGHT = 132;
const STRIP_HEIGHT = 20;
const THUMB_SIZE = 22;

export const ColorPicker = memo(function ColorPicker({
  value,
  onChange,
  testID,
}: {
  value: string;
  onChange: (color: string) => void;
  testID?: string;
}) {
  const color = parseColor(value) ?? BLACK;
  const [hsv, setHsv] = useState(() => rgbToHsv(color));

  // Black and grey have no hue, so the picker keeps the user's hue until `value` changes from outside.
  const standsFor = useRef(value);
  useLayoutEffect(() => {
    if (value === standsFor.current) return;
    standsFor.current = value;
    setHsv(rgbToHsv(parseColor(value) ?? BLACK));
  }, [value]);

  const choose = (next: Hsv) => {
    const chosen = formatColor(hsvToRgb(next, color.a));
    standsFor.current = chosen;
    setHsv(next);
    onChange(chosen);
  };
  const plane = useDragArea(({ x, y }) => choose({ ...hsv, s: x, v: 1 - y }));
  const strip = useDragArea(({ x }) => choose({ ...hsv, h: 360 * x }));

  return (
    <View {...OWN_COLOR} style={styles.picker} testID={testID}>
      <View {...plane} style={[styles.area, styles.plane]} testID={testID && `${testID}-plane`}>
        <View style={[styles.fill, styles.planeFill, { backgroundColor: hueColor(hsv.h) }]}>
          <GradientFill colors={TO_WHITE} angle={90} />
          <GradientFill colors={TO_BLACK} />
        </View>
        <Thumb x={hsv.s} y={1 - hsv.v} color={formatColor(hsvToRgb(hsv))} />
      </View>
      <View {...strip} style={[styles.area, styles.strip]} testID={testID && `${testID}-hue`}>
        <View style={[styles.fill, styles.stripFill]}>
          <GradientFill colors={HUES} angle={90} />
        </View>
        <Thumb x={hsv.h / 360} y={0.5} color={hueColor(hsv.h)} />
      </View>
    </View>
  );
});

/** Shows the colour at its position. It is drawn on its own, since the system's gradients may differ slightly. */
function Thumb({ x, y, color }: { x: number; y: number; color: string }) {
  return <View style={[styles.thumb, { left: `${x * 100}%`, top: `${y * 100}%`, backgroundColor: color }]} />;
}

const styles = StyleSheet.create((theme) => ({
  picker: { gap: ui.space[3] },
  area: { _web: { touchAction: 'none', userSelect: 'none', cursor: 'crosshair' } },
  plane: { height: PLANE_HEIGHT },
  strip: { height: STRIP_HEIGHT },
  fill: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: theme.colors.divider,
    pointerEvents: 'none',
  },
  planeFill: { borderRadius: ui.radius.control },
  stripFill: { borderRadius: STRIP_HEIGHT / 2 },
  thumb: {
    position: 'absolute',
    width: THUMB_SIZE,
    height: THUMB_SIZE,
    margin: -THUMB_SIZE / 2,
    borderWidth: 3,
    borderColor: '#ffffff',
    borderRadius: THUMB_SIZE / 2,
    boxShadow: '0 1px 4px rgba(0, 0, 0, 0.45)',
    pointerEvents: 'none',
  },
}));
