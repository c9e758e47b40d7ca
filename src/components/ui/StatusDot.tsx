import { memo } from 'react';
import { type ColorValue, type StyleProp, View, type ViewStyle } from 'react-native';
import { OWN_COLOR } from './ownColor';
import { Pulse } from './Pulse';

const STATUS_DOT_PULSE_MS = 1000;

export type StatusDotProps = {
  color: ColorValue;
  isPulsing?: boolean;
  size?: number;
  style?: StyleProp<ViewStyle>;
};

export const StatusDot = memo(function StatusDot({ color, isPulsing, size = 6, style }: StatusDotProps) {
  const dot = (
    <View
      {...OWN_COLOR}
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
