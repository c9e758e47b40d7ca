import type { ReactNode } from 'react';
import { View } from 'react-native';
import Svg from 'react-native-svg';

export type GeneratedAvatarProps = { id: string; size?: number; square?: boolean; monochrome?: boolean };

/** Clips a generated picture to a circle or a square. The picture is drawn in a view box of `field` by `field`. */
export function AvatarFrame({
  size,
  square,
  field,
  children,
}: {
  size: number;
  square: boolean;
  field: number;
  children: ReactNode;
}) {
  return (
    <View style={{ width: size, height: size, borderRadius: square ? 0 : size / 2, overflow: 'hidden' }}>
      <Svg width={size} height={size} viewBox={`0 0 ${field} ${field}`}>
        {children}
      </Svg>
    </View>
  );
}
