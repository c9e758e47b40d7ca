import { useId } from 'react';
import { Defs, LinearGradient, RadialGradient, Rect, Stop } from 'react-native-svg';
import { AvatarFrame, type GeneratedAvatarProps } from './AvatarFrame';
import { avatarHash } from './avatarHash';
import { GRADIENT_PICTURES, gradientPicture } from './gradientPicture';

/** One of a hundred gradient pictures, selected by the id. */
export function AvatarGradient({ id, size = 48, square = false }: GeneratedAvatarProps) {
  // Each picture defines its own gradients: browsers don't resolve a reference into a hidden screen.
  const name = useId();
  const { from, to, end, light, lightAt } = gradientPicture(avatarHash(id) % GRADIENT_PICTURES);
  const [x, y] = end;
  return (
    <AvatarFrame size={size} square={square} field={1}>
      <Defs>
        <LinearGradient id={`${name}wash`} x1={1 - x} y1={1 - y} x2={x} y2={y}>
          <Stop offset={0} stopColor={from} />
          <Stop offset={1} stopColor={to} />
        </LinearGradient>
        <RadialGradient id={`${name}light`} cx={lightAt[0]} cy={lightAt[1]} r={0.55}>
          <Stop offset={0} stopColor={light} stopOpacity={0.95} />
          <Stop offset={1} stopColor={light} stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Rect width={1} height={1} fill={`url(#${name}wash)`} />
      <Rect width={1} height={1} fill={`url(#${name}light)`} />
    </AvatarFrame>
  );
}
