import { memo } from 'react';
import { type ColorValue, type StyleProp, View, type ViewStyle } from 'react-native';
import { Pulse } from './Pulse';

const STATUS_DOT_PULSE_MS = 1000;
/** By this mark, `public/index.html` keeps its colour where the user's own colours replace the theme's. */
const DOT: object = { dataSet: { dot: '' } };

export type StatusDotProps = {
  color: ColorValue;
  isPulsing?: boolean;
  size?: number;
  style?: StyleProp<ViewStyle>;
};

export const StatusDot = memo(function StatusDot({ color, isPulsing, size = 6, style }: StatusDotProps) {
  const dot = (
    <View
      {...DOT}
      style={[{ width: size, height: size, borderRadius: size / 2, backgroundColor: color }, style]}
    />
  );
  return isPulsing ? (
    <Pulse fadeMs={STATUS_DOT_PULSE_MS} opacity={0.3}>
      {dot}
    </Pulse>
  ) : (
    dot
  );
});
