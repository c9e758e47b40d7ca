import { useEffect, useSyncExternalStore } from 'react';
import type { ColorValue, StyleProp, ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import {
  type IconName,
  iconField,
  iconShape,
  loadIconShapes,
  type NamedIcon,
  watchIconShapes,
} from './iconShapes';

export type { IconName, NamedIcon };

export type IconProps = {
  name: IconName | NamedIcon;
  size?: number;
  color: ColorValue;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** Browsers would shrink the icon beside a long text. */
const FIXED_SIZE = { flexShrink: 0 };
/** By this mark, `public/index.html` gives it the text's colour where the user's own colours replace the theme's. */
const GLYPH: object = { dataSet: { glyph: '' } };

/** A glyph of the app's icon set. Screen readers skip it, since the control around it has a label. */
export function Icon({ name, size = 24, color, style, testID }: IconProps) {
  const shape = useSyncExternalStore(
    watchIconShapes,
    () => iconShape(name),
    () => iconShape(name),
  );
  const missing = !shape;
  const set = typeof name === 'string' ? 'used' : name.set;
  useEffect(() => {
    if (missing) void loadIconShapes(set);
  }, [missing, set]);
  const field = iconField(name, shape);
  return (
    <Svg
      width={size}
      height={size}
      viewBox={`0 0 ${field} ${field}`}
      aria-hidden
      {...GLYPH}
      style={[FIXED_SIZE, style]}
      testID={testID}
    >
      {shape?.map(([strokeWidth, path]) => (
        <Path
          key={strokeWidth}
          d={path}
          {...(strokeWidth
            ? { fill: 'none', stroke: color, strokeWidth, strokeLinecap: 'round', strokeLinejoin: 'round' }
            : { fill: color })}
        />
      ))}
    </Svg>
  );
}
